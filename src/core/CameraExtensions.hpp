#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class Camera;

// What an orthographic camera without a turn sees of the world.
float ToWorldMinX(const Ref<Camera>& camera);
float ToWorldMinY(const Ref<Camera>& camera);
float WorldWidth(const Ref<Camera>& camera);
Vec2 WorldCenter(const Ref<Camera>& camera);
Bounds GetWorldBounds(const Ref<Camera>& camera);   // flat, at z 0
