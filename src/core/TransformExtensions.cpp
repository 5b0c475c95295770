#include "core/TransformExtensions.hpp"

static void SetLocalAxis(const Ref<Transform>& t, int axis, float value) {
    Vec3 position = t->LocalPosition();
    position[axis] = value;
    t->SetLocalPosition(position);
}

void SetX(const Ref<Transform>& t, float value) { SetXY(t, value, t->Position().y); }
void SetXY(const Ref<Transform>& t, float x, float y) { t->SetPosition({x, y, t->Position().z}); }
void SetXY(const Ref<Transform>& t, Vec2 position) { SetXY(t, position.x, position.y); }
void ModWorldX(const Ref<Transform>& t, float value) { SetX(t, t->Position().x + value); }
void SetLocalX(const Ref<Transform>& t, float value) { SetLocalAxis(t, 0, value); }
void SetLocalY(const Ref<Transform>& t, float value) { SetLocalAxis(t, 1, value); }
void SetLocalZ(const Ref<Transform>& t, float value) { SetLocalAxis(t, 2, value); }
void ModLocalX(const Ref<Transform>& t, float value) { SetLocalX(t, t->LocalPosition().x + value); }
void ModLocalY(const Ref<Transform>& t, float value) { SetLocalY(t, t->LocalPosition().y + value); }
void IncLocalY(const Ref<Transform>& t, float value) { ModLocalY(t, value); }
void SetScale(const Ref<Transform>& t, float value) { t->SetLocalScale(Vec3(value)); }

void SetScaleX(const Ref<Transform>& t, float value) {
    t->SetLocalScale({value, t->LocalScale().y, t->LocalScale().z});
}

static float OnSideOf(float side, float value) { return side < 0 ? -std::abs(value) : std::abs(value); }

void SetLocalXDirection(const Ref<Transform>& t, float value) {
    SetLocalX(t, OnSideOf(value, t->LocalPosition().x));
}

void SetLocalZDirection(const Ref<Transform>& t, float value) {
    SetLocalZ(t, OnSideOf(value, t->LocalPosition().z));
}

Vec3 GetPosition(const Ref<Transform>& t, eSpace space) {
    return space == eSpace::Self ? t->LocalPosition() : t->Position();
}

Quat GetRotation(const Ref<Transform>& t, eSpace space) {
    return space == eSpace::Self ? t->LocalRotation() : t->Rotation();
}

void SetPosition(const Ref<Transform>& t, Vec3 value, eSpace space) {
    space == eSpace::Self ? t->SetLocalPosition(value) : t->SetPosition(value);
}

void SetRotation(const Ref<Transform>& t, const Quat& value, eSpace space) {
    space == eSpace::Self ? t->SetLocalRotation(value) : t->SetRotation(value);
}

void SetPosition(const Ref<Transform>& t, const std::optional<Vec3>& position) {
    if (position) t->SetPosition(*position);
}

void Reset(const Ref<Transform>& t) {
    ResetPosition(t);
    ResetRotation(t);
    ResetScale(t);
}

void ResetPosition(const Ref<Transform>& t) { t->SetLocalPosition(Vec3(0)); }
void ResetRotation(const Ref<Transform>& t) { t->SetLocalRotation(Quat(1, 0, 0, 0)); }
void ResetScale(const Ref<Transform>& t) { t->SetLocalScale(Vec3(1)); }

void SetParentAndReset(const Ref<Transform>& t, const Ref<Transform>& parent) {
    t->SetParent(parent, false);
    Reset(t);
}

float LocalYRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other) {
    return t->Parent()->ToLocal(other->Position()).y;
}

Bounds TransformBounds(const Ref<Transform>& t, const Bounds& localBounds) {
    return {t->ToWorld(localBounds.center), glm::abs(t->ToWorldDirection(localBounds.extents))};
}
