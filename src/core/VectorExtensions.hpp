#pragma once
#include "engine/core/Math.hpp"

// Each answers a new vector.
constexpr Vec2 AddX(Vec2 v, float x) { return {v.x + x, v.y}; }
constexpr Vec2 AddY(Vec2 v, float y) { return {v.x, v.y + y}; }
constexpr Vec2 AddOffset(Vec2 v, Vec2 offset) { return v + offset; }
float Random2(Vec2 range);   // between x and y
Vec2 RandomFlipX(Vec2 v);    // x negated with even odds
// Beside the middle of a and b: the way from a to b, turned by the rotation in degrees, times half the
// distance and the amount.
Vec2 MidPointRandOffset(Vec2 a, Vec2 b, float offsetAmount, float rotation);
Vec2 Rotate(Vec2 direction, float degrees);

constexpr Vec3 SetX(Vec3 v, float x) { return {x, v.y, v.z}; }
constexpr Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
constexpr Vec3 ModX(Vec3 v, float x) { return {v.x + x, v.y, v.z}; }   // adds
constexpr Vec3 ModY(Vec3 v, float y) { return {v.x, v.y + y, v.z}; }
constexpr Vec3 AddOffset(Vec3 v, Vec2 offset) { return {v.x + offset.x, v.y + offset.y, v.z}; }
constexpr Vec3 AddOffset(Vec3 v, Vec3 offset) { return v + offset; }
constexpr Vec3 AddOffset(Vec3 v, float x, float y, float z) { return {v.x + x, v.y + y, v.z + z}; }
constexpr Vec3 MidPoint(Vec3 a, Vec3 b) { return (a + b) * 0.5f; }
constexpr Vec3 PointAtT(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }   // t may leave 0 to 1
Vec3 RandomXYOffset(Vec3 v, float x, float y);   // up to that far to either side
Vec3 RandomXYOffset(Vec3 v, Vec2 amount);
