#pragma once
#include <cmath>
#include <glm/ext/matrix_float4x4.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/vector_float2.hpp>
#include <glm/ext/vector_float3.hpp>
#include <glm/ext/vector_float4.hpp>
#include <glm/geometric.hpp>

// x right, y up, z forward; angles in degrees, counter-clockwise from +x.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

constexpr float PI = 3.14159265f;
constexpr float DEG_TO_RAD = PI / 180;
constexpr float RAD_TO_DEG = 180 / PI;

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;

    static const Color WHITE, BLACK, CLEAR;
};
inline constexpr Color Color::WHITE{1, 1, 1, 1};
inline constexpr Color Color::BLACK{0, 0, 0, 1};
inline constexpr Color Color::CLEAR{0, 0, 0, 0};
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// x, y is the corner with the lowest values.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;

    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
};

struct Bounds {
    Vec3 center{0}, extents{0};
    bool operator==(const Bounds&) const = default;

    static Bounds FromMinMax(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
    Vec3 Min() const { return center - extents; }
    Vec3 Max() const { return center + extents; }
    Vec3 Size() const { return extents * 2.0f; }
    void Encapsulate(Vec3 point);
    void Encapsulate(const Bounds& other);
    bool Intersects(const Bounds& other) const;   // touching counts
    bool Contains(Vec3 point) const;
};

// The box around a transformed box; its extents never become negative.
Bounds TransformBounds(const Mat4& matrix, const Bounds& bounds);

struct Ray {
    Vec3 origin{0}, direction{0, 0, 1};
    Vec3 At(float distance) const { return origin + direction * distance; }
};

// Inside is where a point's distance is 0 or more.
struct Plane {
    Vec3 normal{0, 1, 0};
    float distance = 0;

    static Plane FromPoints(Vec3 a, Vec3 b, Vec3 c);
    float DistanceTo(Vec3 point) const { return glm::dot(normal, point) + distance; }
};

constexpr float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
// The factor is limited to 0..1; tweens that overshoot use LerpUnclamped.
template <class T> T Lerp(const T& a, const T& b, float t) { return a + (b - a) * Clamp01(t); }
template <class T> T LerpUnclamped(const T& a, const T& b, float t) { return a + (b - a) * t; }
Color Lerp(Color a, Color b, float t);
Color LerpUnclamped(Color a, Color b, float t);

inline int RoundToInt(float v) { return int(std::nearbyint(v)); }   // halves go to the even neighbour

// Turns about z, then x, then y.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(const Quat& rotation);   // each in [0, 360)

// Moves towards the target without overshoot; `velocity` belongs to the moved value and is kept between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float dt);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float dt);
