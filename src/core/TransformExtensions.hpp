#pragma once
#include "engine/scene/Transform.hpp"

// Operations on places in the scene. All of them need an existing transform.

enum class eSpace : uint8_t { World, Self };   // Self: relative to the parent

// One or two axes; the others keep their values. Mod and Inc add.
void SetX(const Ref<Transform>& t, float value);   // in the world
void SetXY(const Ref<Transform>& t, float x, float y);
void SetXY(const Ref<Transform>& t, Vec2 position);
void ModWorldX(const Ref<Transform>& t, float value);
void SetLocalX(const Ref<Transform>& t, float value);
void SetLocalY(const Ref<Transform>& t, float value);
void SetLocalZ(const Ref<Transform>& t, float value);
void ModLocalX(const Ref<Transform>& t, float value);
void ModLocalY(const Ref<Transform>& t, float value);
void IncLocalY(const Ref<Transform>& t, float value);
void SetScale(const Ref<Transform>& t, float value);   // all three axes
void SetScaleX(const Ref<Transform>& t, float value);

// The local coordinate keeps its distance from 0 and takes the side of `value`; 0 counts as positive.
void SetLocalXDirection(const Ref<Transform>& t, float value);
void SetLocalZDirection(const Ref<Transform>& t, float value);

Vec3 GetPosition(const Ref<Transform>& t, eSpace space);
Quat GetRotation(const Ref<Transform>& t, eSpace space);
void SetPosition(const Ref<Transform>& t, Vec3 value, eSpace space);
void SetRotation(const Ref<Transform>& t, const Quat& value, eSpace space);
void SetPosition(const Ref<Transform>& t,
                 const std::optional<Vec3>& position);   // in the world, if there is one

void Reset(const Ref<Transform>& t);   // local position 0, no rotation, scale 1
void ResetPosition(const Ref<Transform>& t);
void ResetRotation(const Ref<Transform>& t);
void ResetScale(const Ref<Transform>& t);
void SetParentAndReset(const Ref<Transform>& t, const Ref<Transform>& parent);

// Where `other` stands in the space of the parent of `t`, which must have one.
float LocalYRelativeTo(const Ref<Transform>& t, const Ref<Transform>& other);

// A local box in the world. Its extents are turned as one vector: exact while the object is not rotated.
Bounds TransformBounds(const Ref<Transform>& t, const Bounds& localBounds);
