#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <optional>

class BoxCollider2D;
class CircleCollider2D;
class SceneObject;

Vec2 GetExtents(const Ref<BoxCollider2D>& collider);
void SetSize(const Ref<BoxCollider2D>& collider, std::optional<float> x, std::optional<float> y);
Bounds GetWorldBounds(const Ref<BoxCollider2D>& collider);   // its size is neither scaled nor turned
void Set(const Ref<CircleCollider2D>& collider, float radius, Vec2 offset);   // nothing happens to none

bool IsInLayerMask(uint32_t mask, int layer);   // layer 31 is in no mask
bool IsInLayerMask(uint32_t mask, const Ref<SceneObject>& object);

// Of any body with a whole number `constraints`: bits 1 to 3 hold its position on an axis, 4 to 6 its rotation.
constexpr int FREEZE_POSITION = 14, FREEZE_ROTATION = 112, FREEZE_ALL = FREEZE_POSITION | FREEZE_ROTATION;
template <class Body> void FreezeAll(Body& body) { body.constraints = FREEZE_ALL; }
template <class Body> void FreezePosition(Body& body) { body.constraints = FREEZE_POSITION; }
template <class Body> void FreezeRotation(Body& body) { body.constraints = FREEZE_ROTATION; }
template <class Body> void FreezeAllExcept(Body& body, int except) { body.constraints = FREEZE_ALL - except; }

// Whether an agent that finds its own way stands at the end of it.
template <class Agent> bool ReachedPath(const Agent& agent) {
    if (agent.pathPending || agent.remainingDistance > agent.stoppingDistance) return false;
    return !agent.hasPath || agent.velocity == Vec3(0);
}
