/*
 * Random, rotation, angle and comparison helpers that answer new values and leave their arguments
 * alone. The broader random functions are chains of the one-axis ones, so the nesting of calls
 * decides which axis draws first. Angles are degrees outside and radians only around the
 * trigonometric calls. The field of view test for Vec3 drops z and uses the Vec2 one, while
 * ApproxEqual for Vec2 goes the other way and adds a z of 0.
 */
#include "core/VectorExtensions.hpp"
#include "core/KivRandom.hpp"
#include "core/NumberExtensions.hpp"
#include "engine/draw/Camera.hpp"
#include <bit>

static float Around(float amount) { return KivRandom::RangeInclusive(-amount, amount); }

// The inner call runs first, so x takes the earlier draw; swapping the two changes the results of
// a seeded sequence.
Vec2 Randomize(Vec2 v) { return RandomizeY(RandomizeX(v)); }
Vec2 RandomizeX(Vec2 v) { return SetX(v, Around(v.x)); }
Vec2 RandomizeY(Vec2 v) { return SetY(v, Around(v.y)); }
Vec2 RandomXOffset(Vec2 v, float offset) { return AddX(v, Around(offset)); }
Vec2 RandomYOffset(Vec2 v, float offset) { return AddY(v, Around(offset)); }
Vec2 RandomXYOffset(Vec2 v, float xOffset, float yOffset) { return v + Randomize({xOffset, yOffset}); }
Vec2 RandomXYOffset(Vec2 v, Vec2 offset) { return v + Randomize(offset); }
float Random2(Vec2 range) { return KivRandom::RangeInclusive(range.x, range.y); }
Vec2 RandomFlipX(Vec2 v) { return {KivRandom::Bool() ? -v.x : v.x, v.y}; }
Vec2 RandomFlipY(Vec2 v) { return KivRandom::Bool() ? FlipY(v) : v; }
Vec2 RandomFlipXY(Vec2 v) { return RandomFlipY(RandomFlipX(v)); }

Vec2 Rotate(Vec2 direction, float degrees) {
    // Positive degrees turn from the x axis towards the y axis: (1, 0) by 90 becomes (0, 1). The
    // length stays as it was.
    const float r = degrees * DEG_TO_RAD, s = std::sin(r), c = std::cos(r);
    return {direction.x * c - direction.y * s, direction.y * c + direction.x * s};
}

Vec2 MidPointRandOffset(Vec2 a, Vec2 b, float offsetAmount, float rotation) {
    // Nothing is drawn here; a caller who wants chance passes random arguments. With a (0, 0), b
    // (4, 0), amount 0.5 and rotation 90, the middle (2, 0) gains (0, 4) * 0.25 and gives (2, 1).
    return (a + b) * 0.5f + Rotate(b - a, rotation) * (0.5f * offsetAmount);
}

Vec2 RotatePointAroundPivot(Vec2 point, Vec2 pivot, float degrees) {
    return pivot + Rotate(point - pivot, degrees);
}
// atan2 answers negative angles below the x axis, which the wrap brings round: (0, -1) gives -90
// and then 270.
float DirectionToAngle(Vec2 direction) { return WrapAngle(DegreesToVec3(Vec3(0), Vec3(direction, 0))); }

// Without a sign, and 0 when one of them has no direction.
static double DegreesBetween(glm::dvec3 a, glm::dvec3 b) {
    // The arc tangent of both products needs no vectors of length 1, and stays exact near 0 and
    // 180 degrees, where an arc cosine loses digits.
    const double across = glm::length(glm::cross(a, b)), along = glm::dot(a, b);
    // A dot product of negative zero would otherwise come out as 180 degrees.
    return across == 0 && along == 0 ? 0 : std::atan2(across, along) * 180 / M_PI;
}

bool IsInFieldOfViewVec2(Vec2 start, Vec2 end, Vec2 lookDir, float fieldOfView) {
    // The field is split to both sides of lookDir, so 90 admits less than 45 either way. An end
    // that equals the start has the angle 0 and counts as seen when the field is above 0.
    return float(DegreesBetween({end - start, 0}, {lookDir, 0})) < fieldOfView / 2;
}

bool InRadius(Vec2 point, Vec2 center, float radius) {
    return glm::distance(point, center) - 0.001f <= radius;
}
bool ApproxEqual(Vec2 a, Vec2 b) { return ApproxEqual(Vec3(a, 0), Vec3(b, 0)); }

Vec3 RandomXYOffset(Vec3 v, float x, float y) { return RandomXYOffset(v, Vec2(x, y)); }
Vec3 RandomXYOffset(Vec3 v, Vec2 amount) { return AddOffset(v, Randomize(amount)); }
Vec3 RandX(Vec3 v, float min, float max) { return SetX(v, Random2({v.x - min, v.x + max})); }
Vec3 RandY(Vec3 v, float min, float max) { return SetY(v, Random2({v.y - min, v.y + max})); }
Vec3 RandZ(Vec3 v, float min, float max) { return SetZ(v, Random2({v.z - min, v.z + max})); }
Vec3 RandXY(Vec3 v, float minX, float maxX, float minY, float maxY) {
    return RandY(RandX(v, minX, maxX), minY, maxY);
}

// The cast compiles only while Vec3 is exactly 12 bytes, and keeps the byte order of the machine.
std::array<uint8_t, 12> ToByteArray(Vec3 v) { return std::bit_cast<std::array<uint8_t, 12>>(v); }
bool IsInFieldOfViewVec3(Vec3 start, Vec3 end, Vec2 lookDir, float fieldOfView) {
    return IsInFieldOfViewVec2(start, end, lookDir, fieldOfView);
}
float DegreesToVec3(Vec3 start, Vec3 end) {
    return std::atan2(end.y - start.y, end.x - start.x) * RAD_TO_DEG;
}

Vec3 WorldToCamWorld(const Ref<Camera>& fromCam, const Ref<Camera>& toCam, Vec3 position) {
    return toCam->ViewportToWorld(fromCam->WorldToViewport(position));
}

bool InRadius(Vec3 point, Vec3 center, float radius) {
    // The slack is on squared distances here, unlike the Vec2 overload, which allows 0.001 on the
    // distance itself.
    return SqrDistanceToV3(point, center) - radius * radius <= 0.00001f;
}

bool ApproxEqual(Vec3 a, Vec3 b, float angleError) {
    const float lengthA = glm::length(a), lengthB = glm::length(b);
    // The length tolerance grows with the longer vector. Two zero vectors are equal, but zero
    // never equals a vector with a length, however short.
    return std::abs(lengthA - lengthB) <= 1e-6f * std::max(lengthA, lengthB) &&
           DegreesBetween(a, b) <= angleError;
}
