#pragma once
#include "engine/core/Math.hpp"

struct KivMath {
    // From one range to the other; values outside stay outside.
    static float Remap(float value, float range1Min, float range1Max, float range2Min, float range2Max) {
        return (value - range1Min) / (range1Max - range1Min) * (range2Max - range2Min) + range2Min;
    }
    static float Remap(float value, Vec2 range1, Vec2 range2) {
        return Remap(value, range1.x, range1.y, range2.x, range2.y);
    }

    // How far the value has come, 0 to 1. A way without length is behind it.
    static float Share(float value, float from, float to) {
        return from == to ? 1 : Clamp01((value - from) / (to - from));
    }
    // Rises from 0 to `length` and falls again, over and over.
    static float PingPong(float t, float length) {
        return length - std::abs(std::fmod(t, 2 * length) - length);
    }

    static Vec3 QuardBezierPoint(float t, Vec3 start, Vec3 mid, Vec3 end) {
        const float u = 1 - t;
        return u * u * start + 2 * t * u * mid + t * t * end;
    }
};
