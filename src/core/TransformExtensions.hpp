#pragma once
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Curve.hpp"

// Operations on places in the scene. All of them need an existing transform.

enum class eSpace : uint8_t { World, Self };   // Self: relative to the parent

// One or two axes; the others keep their values. Mod and Inc add.
void SetX(const Ref<Transform>& t, float value);   // in the world
void SetY(const Ref<Transform>& t, float value);
void SetZ(const Ref<Transform>& t, float value);
void AddX(const Ref<Transform>& t, float value);
void AddY(const Ref<Transform>& t, float value);
void SetXY(const Ref<Transform>& t, float x, float y);
void SetXY(const Ref<Transform>& t, Vec2 position);
void ModWorldX(const Ref<Transform>& t, float value);
void SetLocalX(const Ref<Transform>& t, float value);
void SetLocalY(const Ref<Transform>& t, float value);
void SetLocalZ(const Ref<Transform>& t, float value);
void ModLocalX(const Ref<Transform>& t, float value);
void ModLocalY(const Ref<Transform>& t, float value);
void IncLocalY(const Ref<Transform>& t, float value);
void SetLocalXY(const Ref<Transform>& t, float x, float y);
void SetLocalXY(const Ref<Transform>& t, Vec2 position);
void SetLocalXZ(const Ref<Transform>& t, float x, float z);
void ResetY(const Ref<Transform>& t);   // local
void ModLocalXY(const Ref<Transform>& t, float x, float y);
void AddLocalX(const Ref<Transform>& t, float value);
void AddLocalY(const Ref<Transform>& t, float value);
void IncLocalX(const Ref<Transform>& t, float value);
void IncLocalZ(const Ref<Transform>& t, float value);
void IncLocalXY(const Ref<Transform>& t, float x, float y);
void IncLocalXY(const Ref<Transform>& t, Vec2 offset);
void SetScale(const Ref<Transform>& t, float value);   // all three axes
void SetScaleX(const Ref<Transform>& t, float value);
void SetScaleY(const Ref<Transform>& t, float value);
void SetScaleZ(const Ref<Transform>& t, float value);
void SetScaleXY(const Ref<Transform>& t, float x, float y);
void SetScaleXY(const Ref<Transform>& t, Vec2 scale);
void IncScale(const Ref<Transform>& t, float value);
void InvertFacing(const Ref<Transform>& t);
void SetLocalEulerY(const Ref<Transform>& t, float degrees);
void SetLocalEulerZ(const Ref<Transform>& t, float degrees);
void ModLocalEulerZ(const Ref<Transform>& t, float degrees);

// The local coordinate keeps its distance from 0 and takes the side of `value`; 0 counts as positive.
void SetLocalXDirection(const Ref<Transform>& t, float value);
void SetLocalZDirection(const Ref<Transform>& t, float value);

Vec3 GetPosition(const Ref<Transform>& t, eSpace space);
Quat GetRotation(const Ref<Transform>& t, eSpace space);
void SetPosition(const Ref<Transform>& t, Vec3 value, eSpace space);
void SetRotation(const Ref<Transform>& t, const Quat& value, eSpace space);
// In the world, if there is one.
void SetPosition(const Ref<Transform>& t, const std::optional<Vec3>& position);

void Reset(const Ref<Transform>& t);   // local position 0, no rotation, scale 1
void ResetPosition(const Ref<Transform>& t);
void ResetRotation(const Ref<Transform>& t);
void ResetScale(const Ref<Transform>& t);
void SetParentAndReset(const Ref<Transform>& t, const Ref<Transform>& parent);
void SetParentAndReset(const Ref<SceneObject>& object, const Ref<Transform>& parent);
// The first takes the local pose of the second.
void CopyTo(const Ref<Transform>& t, const Ref<Transform>& model);
void LookAtOnY(const Ref<Transform>& t, Vec3 target);   // turns its up axis there
void LookAtOnY(const Ref<Transform>& t, const Ref<Transform>& target);

// Inactive objects count. What is not found is none; the recursive searches begin with `t` itself.
Ref<Transform> GetLastChild(const Ref<Transform>& t);
std::vector<Ref<Transform>> GetChildren(const Ref<Transform>& t);
std::vector<Ref<Transform>> GetParents(const Ref<Transform>& t);   // the nearest first
Ref<SceneObject> FindGO(const Ref<Transform>& t, std::string_view childPath);
Ref<Transform> FindChildRecursive(const Ref<Transform>& t, std::string_view name, bool ignoreCase = false);
std::vector<Ref<Transform>> FindChildrenRecursive(const Ref<Transform>& t, std::string_view name);
Ref<Transform> FindChildStartsWith(const Ref<Transform>& t, std::string_view prefix);
void HideChildIfFound(const Ref<Transform>& t, std::string_view childPath);
void OffsetChildren(const Ref<Transform>& t, Vec3 offset);
template <class T> Ref<T> GetComponentInChildRecursive(const Ref<Transform>& t, std::string_view name) {
    const auto child = FindChildRecursive(t, name);
    return child ? child->GetComponent<T>() : nullptr;
}
template <class T> void EnableComponentsEX(const Ref<Transform>& t, bool on) {
    SetAllEnabledTo(t->object->GetComponentsInChildren<T>(true), on);
}

// Where `other` stands in the space of the parent of `t`, which must have one.
Vec3 GetLocalPosFromWorld(const Ref<Transform>& t, const Ref<Transform>& other);
float LocalXRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other);
float LocalYRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other);

// A local box in the world. Its extents are turned as one vector: exact while the object is not rotated.
Bounds TransformBounds(const Ref<Transform>& t, const Bounds& localBounds);

// Around the renderers on and below it; all 0 without any.
Bounds GetCombinedBounds(const Ref<Transform>& t);               // active sprites
Bounds GetCombinedMeshRendererBounds(const Ref<Transform>& t);   // these two with inactive ones
Bounds GetCombinedAllBounds(const Ref<Transform>& t);

bool InBounds2D(const Ref<Transform>& t, Vec3 min, Vec3 max);   // edges included
float DegreesToTransform(const Ref<Transform>& t, const Ref<Transform>& end);
bool InRadius(const Ref<Transform>& t, float radius);   // of the world's origin

// Flows that are not yet running. Unlike those of KivCR they run on real time, all but the delay, and their last step
// may overshoot. Move calls back also when the transform is gone.
Routine Move(Ref<Transform> t, Vec3 startPos, Vec3 endPos, float time, Curve animCurve = {},
             bool hideWhenFinished = false, float startDelay = 0,
             std::function<void()> finishAction = nullptr);
Routine Scale(Ref<Transform> t, Vec3 startScale, Vec3 endScale, float duration, Curve curve = {});
