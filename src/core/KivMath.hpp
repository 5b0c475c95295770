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

    static Vec3 QuardBezierPoint(float t, Vec3 start, Vec3 mid, Vec3 end) {
        const float u = 1 - t;
        return u * u * start + 2 * t * u * mid + t * t * end;
    }
};
