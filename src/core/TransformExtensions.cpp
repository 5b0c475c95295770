/*
 * Moves, turns, scales, searches and measures transforms, and animates them with two coroutines.
 * The setters for single axes read the current vector, replace a part and write the whole back, so
 * two changes in a row build on each other. Most of the short names forward to a few basic
 * setters, which keep world and local coordinates apart. The searches walk the children or
 * parents, and the bounds functions merge the boxes of the renderers they find. Move and Scale run
 * over many frames and test their transform again after each wait.
 */
#include "core/TransformExtensions.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivMath.hpp"
#include "core/StringExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include <glm/gtc/quaternion.hpp>

// `axis` indexes the vector: 0 is x, 1 is y, 2 is z. The other two local coordinates are written
// back as they were read.
static void SetLocalAxis(const Ref<Transform>& t, int axis, float value) {
    Vec3 position = t->LocalPosition();
    position[axis] = value;
    t->SetLocalPosition(position);
}

void SetX(const Ref<Transform>& t, float value) { SetXY(t, value, t->Position().y); }
void SetY(const Ref<Transform>& t, float value) { SetXY(t, t->Position().x, value); }
// The inner SetZ is the overload for vectors; it only supplies the changed position, which
// SetPosition then applies.
void SetZ(const Ref<Transform>& t, float value) { t->SetPosition(SetZ(t->Position(), value)); }
void AddX(const Ref<Transform>& t, float value) { ModWorldX(t, value); }
void AddY(const Ref<Transform>& t, float value) { SetY(t, t->Position().y + value); }
void SetXY(const Ref<Transform>& t, float x, float y) { t->SetPosition({x, y, t->Position().z}); }
void SetXY(const Ref<Transform>& t, Vec2 position) { SetXY(t, position.x, position.y); }
void ModWorldX(const Ref<Transform>& t, float value) { SetX(t, t->Position().x + value); }
void SetLocalX(const Ref<Transform>& t, float value) { SetLocalAxis(t, 0, value); }
void SetLocalY(const Ref<Transform>& t, float value) { SetLocalAxis(t, 1, value); }
void SetLocalZ(const Ref<Transform>& t, float value) { SetLocalAxis(t, 2, value); }
void ModLocalX(const Ref<Transform>& t, float value) { SetLocalX(t, t->LocalPosition().x + value); }
void ModLocalY(const Ref<Transform>& t, float value) { SetLocalY(t, t->LocalPosition().y + value); }
void IncLocalY(const Ref<Transform>& t, float value) { ModLocalY(t, value); }
void SetLocalXY(const Ref<Transform>& t, float x, float y) {
    t->SetLocalPosition({x, y, t->LocalPosition().z});
}
void SetLocalXY(const Ref<Transform>& t, Vec2 position) { SetLocalXY(t, position.x, position.y); }
void SetLocalXZ(const Ref<Transform>& t, float x, float z) {
    t->SetLocalPosition({x, t->LocalPosition().y, z});
}
void ResetY(const Ref<Transform>& t) { SetLocalY(t, 0); }
void ModLocalXY(const Ref<Transform>& t, float x, float y) {
    t->SetLocalPosition(ModXY(t->LocalPosition(), x, y));
}
void AddLocalX(const Ref<Transform>& t, float value) { ModLocalX(t, value); }
void AddLocalY(const Ref<Transform>& t, float value) { ModLocalY(t, value); }
void IncLocalX(const Ref<Transform>& t, float value) { ModLocalX(t, value); }
void IncLocalZ(const Ref<Transform>& t, float value) { SetLocalZ(t, t->LocalPosition().z + value); }
void IncLocalXY(const Ref<Transform>& t, float x, float y) { ModLocalXY(t, x, y); }
void IncLocalXY(const Ref<Transform>& t, Vec2 offset) { ModLocalXY(t, offset.x, offset.y); }
void SetScale(const Ref<Transform>& t, float value) { t->SetLocalScale(Vec3(value)); }

void SetScaleX(const Ref<Transform>& t, float value) {
    t->SetLocalScale({value, t->LocalScale().y, t->LocalScale().z});
}

void SetScaleY(const Ref<Transform>& t, float value) { t->SetLocalScale(SetY(t->LocalScale(), value)); }
void SetScaleZ(const Ref<Transform>& t, float value) { t->SetLocalScale(SetZ(t->LocalScale(), value)); }
void SetScaleXY(const Ref<Transform>& t, float x, float y) { t->SetLocalScale(SetXY(t->LocalScale(), x, y)); }
void SetScaleXY(const Ref<Transform>& t, Vec2 scale) { SetScaleXY(t, scale.x, scale.y); }
// Adds the same amount to each axis instead of multiplying, so proportions change: (1, 2, 1) with
// 0.5 becomes (1.5, 2.5, 1.5).
void IncScale(const Ref<Transform>& t, float value) { t->SetLocalScale(t->LocalScale() + value); }
// Flips the sign of the x scale and keeps its size, so a second call restores the first state.
void InvertFacing(const Ref<Transform>& t) { SetScaleX(t, -t->LocalScale().x); }
void SetLocalEulerY(const Ref<Transform>& t, float degrees) {
    t->SetLocalEuler(SetY(t->LocalEuler(), degrees));
}
void SetLocalEulerZ(const Ref<Transform>& t, float degrees) {
    t->SetLocalEuler(SetZ(t->LocalEuler(), degrees));
}
void ModLocalEulerZ(const Ref<Transform>& t, float degrees) {
    SetLocalEulerZ(t, t->LocalEuler().z + degrees);
}

// Takes the sign from `side` and the size from `value`: side -1 turns 3 into -3 and leaves -3
// alone, so repeated calls do not flip back and forth.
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

// An empty optional leaves the transform where it is.
void SetPosition(const Ref<Transform>& t, const std::optional<Vec3>& position) {
    if (position) t->SetPosition(*position);
}

void Reset(const Ref<Transform>& t) {
    ResetPosition(t);
    ResetRotation(t);
    ResetScale(t);
}

void ResetPosition(const Ref<Transform>& t) { t->SetLocalPosition(Vec3(0)); }
// The quaternion takes w first, so these numbers are the identity rotation.
void ResetRotation(const Ref<Transform>& t) { t->SetLocalRotation(Quat(1, 0, 0, 0)); }
void ResetScale(const Ref<Transform>& t) { t->SetLocalScale(Vec3(1)); }

void SetParentAndReset(const Ref<Transform>& t, const Ref<Transform>& parent) {
    t->SetParent(parent, false);
    // Comes after the change of parent, because the local pose is measured from the parent: the
    // zeros now mean the new parent's origin.
    Reset(t);
}

void SetParentAndReset(const Ref<SceneObject>& object, const Ref<Transform>& parent) {
    SetParentAndReset(object->transform, parent);
}

// Only local values are copied, so the two coincide in the world only if their parents' poses
// agree as well.
void CopyTo(const Ref<Transform>& t, const Ref<Transform>& model) {
    t->SetLocalPosition(model->LocalPosition());
    t->SetLocalRotation(model->LocalRotation());
    t->SetLocalScale(model->LocalScale());
}

void LookAtOnY(const Ref<Transform>& t, Vec3 target) {
    const Vec3 way = target - t->Position();
    // The quaternion built from two vectors is the rotation that carries the first onto the
    // second. A target at nearly the same place has no direction, and normalizing a zero vector
    // would divide by zero; the rotation is then reset to the identity.
    t->SetRotation(glm::length(way) > 1e-5f ? Quat(Vec3(0, 1, 0), glm::normalize(way)) : Quat(1, 0, 0, 0));
}

void LookAtOnY(const Ref<Transform>& t, const Ref<Transform>& target) { LookAtOnY(t, target->Position()); }

Ref<Transform> GetLastChild(const Ref<Transform>& t) { return t->Child(t->ChildCount() - 1); }
// The answer is a separate list, so a caller can move children to another parent while walking
// through it.
std::vector<Ref<Transform>> GetChildren(const Ref<Transform>& t) {
    return {t->Children().begin(), t->Children().end()};
}

// Climbs until a transform has no parent. `t` itself is not in the list, and a root gives an empty
// one.
std::vector<Ref<Transform>> GetParents(const Ref<Transform>& t) {
    std::vector<Ref<Transform>> parents;
    for (auto parent = t->Parent(); parent; parent = parent->Parent()) parents.push_back(parent);
    return parents;
}

Ref<SceneObject> FindGO(const Ref<Transform>& t, std::string_view childPath) {
    const auto child = t->Find(childPath);
    return child ? child->object : nullptr;
}

// Searches depth first: a match deep below the first child is found before a match that is the
// second child itself. To ignore case, both names are compared in capitals.
Ref<Transform> FindChildRecursive(const Ref<Transform>& t, std::string_view name, bool ignoreCase) {
    if (ignoreCase ? UpperCase(t->object->name) == UpperCase(name) : t->object->name == name) return t;
    for (Transform* child : t->Children())
        if (const auto found = FindChildRecursive(child, name, ignoreCase)) return found;
    return nullptr;
}

std::vector<Ref<Transform>> FindChildrenRecursive(const Ref<Transform>& t, std::string_view name) {
    // Collects the transforms of the whole branch first, then drops those with another name. The
    // comparison is exact, capitals included.
    auto found = t->object->GetComponentsInChildren<Transform>(true);
    std::erase_if(found, [&](const Ref<Transform>& child) { return child->object->name != name; });
    return found;
}

// Looks at direct children only, neither at `t` nor at deeper levels, and answers the first that
// fits.
Ref<Transform> FindChildStartsWith(const Ref<Transform>& t, std::string_view prefix) {
    for (Transform* child : t->Children())
        if (child->object->name.starts_with(prefix)) return child;
    return nullptr;
}

void HideChildIfFound(const Ref<Transform>& t, std::string_view childPath) {
    if (const auto child = t->Find(childPath)) Hide(child);
}

void OffsetChildren(const Ref<Transform>& t, Vec3 offset) {
    // The offset is added in the space of `t`, so the rotation and scale of `t` also act on the
    // distance the children move in the world.
    for (Transform* child : t->Children()) child->SetLocalPosition(child->LocalPosition() + offset);
}

Vec3 GetLocalPosFromWorld(const Ref<Transform>& t, const Ref<Transform>& other) {
    // Uses the parent's space because the local position of `t` is measured there: setting the
    // result as that local position puts `t` where `other` stands.
    return t->Parent()->ToLocal(other->Position());
}
float LocalXRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other) {
    return GetLocalPosFromWorld(t, other).x;
}
float LocalYRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other) {
    return GetLocalPosFromWorld(t, other).y;
}

Bounds TransformBounds(const Ref<Transform>& t, const Bounds& localBounds) {
    // The center is converted as a point, the extents as a direction, which leaves out the
    // position. A half turn about z makes extents of (1, 2, 0) into (-1, -2, 0); the absolute
    // value keeps the half sizes positive.
    return {t->ToWorld(localBounds.center), glm::abs(t->ToWorldDirection(localBounds.extents))};
}

template <class T> static Bounds Combined(const Ref<Transform>& t, bool includeInactive) {
    const auto renderers = t->object->GetComponentsInChildren<T>(includeInactive);
    // Starts from the first renderer's box, since an empty box lies at the origin and would
    // stretch the result to there. The loop adds the first one again, which changes nothing.
    Bounds all = renderers.empty() ? Bounds() : renderers[0]->WorldBounds();
    for (const auto& renderer : renderers) all.Encapsulate(renderer->WorldBounds());
    return all;
}

Bounds GetCombinedBounds(const Ref<Transform>& t) { return Combined<SpriteRenderer>(t, false); }
Bounds GetCombinedMeshRendererBounds(const Ref<Transform>& t) { return Combined<MeshRenderer>(t, true); }
Bounds GetCombinedAllBounds(const Ref<Transform>& t) { return Combined<Renderer>(t, true); }

// Depth is ignored: the z of the position and of both corners plays no part.
bool InBounds2D(const Ref<Transform>& t, Vec3 min, Vec3 max) {
    const Vec3 p = t->Position();
    return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y;
}

float DegreesToTransform(const Ref<Transform>& t, const Ref<Transform>& end) {
    return DegreesToVec3(t->Position(), end->Position());
}
bool InRadius(const Ref<Transform>& t, float radius) {
    return KivMath::InRadius(t->Position(), Vec3(0), radius);
}

// The parameters are taken by value because the coroutine goes on after the call has returned,
// when references to the caller's temporaries would dangle.
Routine Move(Ref<Transform> t, Vec3 startPos, Vec3 endPos, float time, Curve animCurve, bool hideWhenFinished,
             float startDelay, std::function<void()> finishAction) {
    if (startDelay > 0) co_yield Seconds{startDelay};
    // Set after the delay, so the object stays at its old place while waiting.
    if (t) t->SetLocalPosition(startPos);
    // A time of 0 or less skips the loop, and with it the division. The condition tests `t` again
    // after each frame, as it may have gone in the meantime.
    for (float elapsed = 0; t && elapsed < time;) {
        elapsed += Clock::unscaledDt;
        // Time is added before the step, so the last one can pass 1: with a time of 1, elapsed
        // 0.98 and a frame of 0.05 it asks the curve for 1.03.
        t->SetLocalPosition(PointAtT(startPos, endPos, animCurve.At(elapsed / time)));
        co_yield NextFrame{};
    }
    // Ends exactly at the goal, whatever the last step or the curve gave.
    if (t) t->SetLocalPosition(endPos);
    if (t && hideWhenFinished) Hide(t);
    SafeInvoke(finishAction);
    // The callback has already run here; the routine itself finishes a frame later.
    co_yield NextFrame{};
}

Routine Scale(Ref<Transform> t, Vec3 startScale, Vec3 endScale, float duration, Curve curve) {
    // Progress is a fraction of the duration: frames of 0.1 in a duration of 0.5 add 0.2 each.
    // Testing the duration first keeps 0 out of the division below; the end scale is then set at
    // once.
    for (float progress = 0; t && duration > 0 && progress < 1;) {
        progress += Clock::unscaledDt / duration;
        t->SetLocalScale(PointAtT(startScale, endScale, curve.At(progress)));
        co_yield NextFrame{};
    }
    // Replaces an overshooting last step by the exact end scale, in the frame after that step.
    if (t) t->SetLocalScale(endScale);
}
