/*
 * Measures and resizes 2D colliders and tests layers against bit masks.
 */
#include "core/PhysicsExtensions.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"

Vec2 GetExtents(const Ref<BoxCollider2D>& collider) { return collider->size * 0.5f; }
void SetSize(const Ref<BoxCollider2D>& collider, std::optional<float> x, std::optional<float> y) {
    collider->size = {x.value_or(collider->size.x), y.value_or(collider->size.y)};
}
Bounds GetWorldBounds(const Ref<BoxCollider2D>& collider) {
    return {collider->transform->ToWorld({collider->offset, 0}), {GetExtents(collider), 0}};
}

void Set(const Ref<CircleCollider2D>& collider, float radius, Vec2 offset) {
    if (!collider) return;
    collider->radius = radius;
    collider->offset = offset;
}

// The shift stays within 0 to 31, where it is defined, so layer 33 asks for the bit of layer 1.
// Bit 31 alone is negative as an int32_t and thus fails > 0.
bool IsInLayerMask(uint32_t mask, int layer) { return int32_t(mask & 1u << (layer & 31)) > 0; }
bool IsInLayerMask(uint32_t mask, const Ref<SceneObject>& object) {
    return IsInLayerMask(mask, object->layer);
}
