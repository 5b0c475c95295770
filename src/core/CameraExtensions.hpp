#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class Camera;

// What an orthographic camera without a turn sees of the world.
float ToWorldMinX(const Ref<Camera>& camera);
float ToWorldMinY(const Ref<Camera>& camera);
float WorldWidth(const Ref<Camera>& camera);
float WorldHeight(const Ref<Camera>& camera);
float ToWorldMaxX(const Ref<Camera>& camera);
float ToWorldMaxY(const Ref<Camera>& camera);
Vec2 TopMiddle(const Ref<Camera>& camera);
Vec2 WorldCenter(const Ref<Camera>& camera);
Bounds GetWorldBounds(const Ref<Camera>& camera);   // flat, at z 0
// Of the whole screen, whatever aspect is given.
Bounds GetCameraBounds(const Ref<Camera>& camera, float = 0);

Vec3 GetWorldMouse(const Ref<Camera>& camera);
float GetScreenUnitsPerWorldUnit(const Ref<Camera>& camera);
void SetAspect(const Ref<Camera>& camera);   // 16:9 in the middle of any screen
