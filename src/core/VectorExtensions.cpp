#include "core/VectorExtensions.hpp"
#include "core/KivRandom.hpp"

float Random2(Vec2 range) { return KivRandom::RangeInclusive(range.x, range.y); }
Vec2 RandomFlipX(Vec2 v) { return {KivRandom::Bool() ? -v.x : v.x, v.y}; }

Vec2 Rotate(Vec2 direction, float degrees) {
    const float r = degrees * DEG_TO_RAD, s = std::sin(r), c = std::cos(r);
    return {direction.x * c - direction.y * s, direction.y * c + direction.x * s};
}

Vec2 MidPointRandOffset(Vec2 a, Vec2 b, float offsetAmount, float rotation) {
    return (a + b) * 0.5f + Rotate(b - a, rotation) * (0.5f * offsetAmount);
}

Vec3 RandomXYOffset(Vec3 v, float x, float y) {
    const float offsetX = KivRandom::RangeInclusive(-x, x);
    return AddOffset(v, offsetX, KivRandom::RangeInclusive(-y, y), 0);
}

Vec3 RandomXYOffset(Vec3 v, Vec2 amount) { return RandomXYOffset(v, amount.x, amount.y); }
