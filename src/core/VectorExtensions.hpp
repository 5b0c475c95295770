#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class Camera;

// Each answers a new vector. Random ones draw x first; an offset or amount reaches that far to either side.
constexpr Vec2 SetX(Vec2 v, float x) { return {x, v.y}; }
constexpr Vec2 SetY(Vec2 v, float y) { return {v.x, y}; }
constexpr Vec2 AddX(Vec2 v, float x) { return {v.x + x, v.y}; }
constexpr Vec2 AddY(Vec2 v, float y) { return {v.x, v.y + y}; }
constexpr Vec2 AddOffset(Vec2 v, Vec2 offset) { return v + offset; }
constexpr Vec2 AddXY(Vec2 v, float x, float y) { return {v.x + x, v.y + y}; }
constexpr Vec2 Add(Vec2 v, float f) { return v + f; }
constexpr Vec2 Subtract(Vec2 v, float f) { return v - f; }
constexpr Vec2 Mult(Vec2 a, Vec2 b) { return a * b; }
constexpr Vec2 Flip(Vec2 v) { return -v; }
constexpr Vec2 FlipX(Vec2 v) { return {-v.x, v.y}; }
constexpr Vec2 FlipY(Vec2 v) { return {v.x, -v.y}; }
inline Vec2 Clamp(Vec2 v, Vec2 min, Vec2 max) { return glm::clamp(v, min, max); }
constexpr Vec2 MidPoint(Vec2 a, Vec2 b) { return (a + b) * 0.5f; }
inline Vec2 LerpUnClamped(Vec3 a, Vec3 b, float t) { return LerpUnclamped(a, b, t); }
constexpr Vec2 ToVector2(Vec2 record) { return record; }   // files hold the engine's own vector
constexpr Vec2 FlipPointVertically(Vec2 point, Vec2 pivot) { return {point.x, 2 * pivot.y - point.y}; }
constexpr Vec2 FlipPointHorizontally(Vec2 point, Vec2 pivot) { return {2 * pivot.x - point.x, point.y}; }
Vec2 Randomize(Vec2 v);   // each axis between its negative and itself
Vec2 RandomizeX(Vec2 v);
Vec2 RandomizeY(Vec2 v);
Vec2 RandomXOffset(Vec2 v, float offset);
Vec2 RandomYOffset(Vec2 v, float offset);
Vec2 RandomXYOffset(Vec2 v, float xOffset, float yOffset);
Vec2 RandomXYOffset(Vec2 v, Vec2 offset);
float Random2(Vec2 range);   // between x and y
Vec2 RandomFlipX(Vec2 v);    // x negated with even odds
Vec2 RandomFlipY(Vec2 v);
Vec2 RandomFlipXY(Vec2 v);
// Beside the middle of a and b: half the way from a to b, turned by the rotation in degrees, times the amount.
Vec2 MidPointRandOffset(Vec2 a, Vec2 b, float offsetAmount, float rotation);
Vec2 Rotate(Vec2 direction, float degrees);
Vec2 RotatePointAroundPivot(Vec2 point, Vec2 pivot, float degrees);
float DirectionToAngle(Vec2 direction);                                            // in [0, 360)
bool IsInFieldOfViewVec2(Vec2 start, Vec2 end, Vec2 lookDir, float fieldOfView);   // its edge is outside
inline float SqrDistanceToV2(Vec2 v, Vec2 to) { return glm::dot(v - to, v - to); }
bool InRadius(Vec2 point, Vec2 center, float radius);   // and up to 0.001 beyond it
bool ApproxEqual(Vec2 a, Vec2 b);

constexpr Vec3 SetX(Vec3 v, float x) { return {x, v.y, v.z}; }
constexpr Vec3 SetY(Vec3 v, float y) { return {v.x, y, v.z}; }
constexpr Vec3 SetXY(Vec3 v, float x, float y) { return {x, y, v.z}; }
constexpr Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
constexpr Vec3 ModX(Vec3 v, float x) { return {v.x + x, v.y, v.z}; }   // adds
constexpr Vec3 ModY(Vec3 v, float y) { return {v.x, v.y + y, v.z}; }
constexpr Vec3 ModXY(Vec3 v, float x, float y) { return {v.x + x, v.y + y, v.z}; }
constexpr Vec3 Add(Vec3 v, float f) { return ModXY(v, f, f); }   // leaves z
constexpr Vec3 Subtract(Vec3 v, float f) { return v - f; }       // from all three
constexpr Vec3 FlipX(Vec3 v) { return {-v.x, v.y, v.z}; }
inline Vec3 Round(Vec3 v) { return {std::nearbyint(v.x), std::nearbyint(v.y), std::nearbyint(v.z)}; }
constexpr Vec3 Reverse(Vec3 v) { return 1.0f / v; }
constexpr Vec3 FlipPointVertically(Vec3 point, Vec3 pivot) { return SetY(point, 2 * pivot.y - point.y); }
constexpr Vec3 FlipPointHorizontally(Vec3 point, Vec3 pivot) { return SetX(point, 2 * pivot.x - point.x); }
constexpr Vec3 AddOffset(Vec3 v, Vec2 offset) { return {v.x + offset.x, v.y + offset.y, v.z}; }
constexpr Vec3 AddOffset(Vec3 v, Vec3 offset) { return v + offset; }
constexpr Vec3 AddOffset(Vec3 v, float x, float y, float z) { return {v.x + x, v.y + y, v.z + z}; }
constexpr Vec3 MidPoint(Vec3 a, Vec3 b) { return (a + b) * 0.5f; }
constexpr Vec3 PointAtT(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }   // t may leave 0 to 1
Vec3 RandomXYOffset(Vec3 v, float x, float y);   // up to that far to either side
Vec3 RandomXYOffset(Vec3 v, Vec2 amount);
// `min` is how far it may go below the value, `max` how far above.
Vec3 RandX(Vec3 v, float min, float max);
Vec3 RandY(Vec3 v, float min, float max);
Vec3 RandZ(Vec3 v, float min, float max);
Vec3 RandXY(Vec3 v, float minX, float maxX, float minY, float maxY);
inline Vec3 RandX(Vec3 v, float amount) { return RandX(v, amount, amount); }
inline Vec3 RandY(Vec3 v, float amount) { return RandY(v, amount, amount); }
inline Vec3 RandXY(Vec3 v, float amount) { return RandomXYOffset(v, amount, amount); }

std::array<uint8_t, 12> ToByteArray(Vec3 v);                                       // little-endian
bool IsInFieldOfViewVec3(Vec3 start, Vec3 end, Vec2 lookDir, float fieldOfView);   // on the x-y plane
float DegreesToVec3(Vec3 start, Vec3 end);   // on that plane, in (-180, 180]
// What `toCam` shows where `fromCam` shows the position.
Vec3 WorldToCamWorld(const Ref<Camera>& fromCam, const Ref<Camera>& toCam, Vec3 position);
inline float SqrDistanceToV3(Vec3 v, Vec3 to) { return glm::dot(v - to, v - to); }
bool InRadius(Vec3 point, Vec3 center, float radius);          // its edge is inside
bool ApproxEqual(Vec3 a, Vec3 b, float angleError = 0.001f);   // as long, and within that many degrees
