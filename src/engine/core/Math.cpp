/*
 * Computes with boxes, planes, colors, Euler angles and damped motion, and shares no state: what
 * SmoothDamp must remember lies in the caller's velocity. Boxes grow by way of their corners but
 * are tested by the distance of their centers. FromEuler and ToEuler rely on the same order of
 * turns, so they can only change together.
 */
#include "engine/core/Math.hpp"
#include <glm/gtc/quaternion.hpp>

void Bounds::Encapsulate(Vec3 point) { *this = FromMinMax(glm::min(Min(), point), glm::max(Max(), point)); }

void Bounds::Encapsulate(const Bounds& other) {
    *this = FromMinMax(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

bool Bounds::Intersects(const Bounds& other) const {
    return glm::all(glm::lessThanEqual(glm::abs(center - other.center), extents + other.extents));
}

bool Bounds::Contains(Vec3 point) const {
    return glm::all(glm::lessThanEqual(glm::abs(point - center), extents));
}

Bounds TransformBounds(const Mat4& matrix, const Bounds& bounds) {
    const Vec3 e = bounds.extents;
    // Absolute columns give the reach along each axis. A quarter turn about z makes the columns
    // (0,1,0) and (-1,0,0), so extents (2,1,0) become (1,2,0).
    return {Vec3(matrix * Vec4(bounds.center, 1)), glm::abs(Vec3(matrix[0])) * e.x +
                                                       glm::abs(Vec3(matrix[1])) * e.y +
                                                       glm::abs(Vec3(matrix[2])) * e.z};
}

Plane Plane::FromPoints(Vec3 a, Vec3 b, Vec3 c) {
    // The points must not lie on one line: the cross product would be zero and have no direction.
    const Vec3 n = glm::normalize(glm::cross(b - a, c - a));
    return {n, -glm::dot(n, a)};
}

Color LerpUnclamped(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

Color Lerp(Color a, Color b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }

Quat FromEuler(Vec3 degrees) {
    const Vec3 r = degrees * DEG_TO_RAD;
    return glm::angleAxis(r.y, Vec3(0, 1, 0)) * glm::angleAxis(r.x, Vec3(1, 0, 0)) *
           glm::angleAxis(r.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(const Quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);   // m[column][row]
    // Rounding can carry the value just past 1, where asin gives NaN.
    const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vec3 r{std::asin(sinX), 0, 0};
    // Near 90 degrees the cosine of x vanishes, and with it both arguments of each atan2 below.
    if (std::abs(sinX) < 0.99999f) {
        r.y = std::atan2(m[2][0], m[2][2]);
        r.z = std::atan2(m[0][1], m[1][1]);
    } else {
        r.y = std::atan2(-m[0][2], m[0][0]);   // looking straight up or down: all of the turn is put into y
    }
    r *= RAD_TO_DEG;
    for (int i = 0; i < 3; ++i) {
        if (r[i] < 0) r[i] += 360;
        if (r[i] >= 360) r[i] = 0;   // a tiny negative angle rounds up to 360
    }
    return r;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float dt) {
    if (dt <= 0) return current;
    const float w = 2 / std::max(smoothTime, 0.0001f);
    const float c = current - target;
    // A critically damped spring, solved exactly. From 0 to 10 at rest with smoothTime 1 and dt
    // 0.5: w = 2, c = -10, k = -10, decay = 0.368, so velocity becomes 7.36 and the result 2.64.
    const float k = (velocity + w * c) * dt;
    const float decay = std::exp(-w * dt);
    velocity = (velocity - w * k) * decay;
    const float result = target + (c + k) * decay;
    if (c != 0 && (c > 0) == (result < target)) {   // passed the target
        velocity = 0;
        return target;
    }
    return result;
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float dt) {
    for (int i = 0; i < 3; ++i) current[i] = SmoothDamp(current[i], target[i], velocity[i], smoothTime, dt);
    return current;
}
