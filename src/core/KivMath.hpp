#pragma once
#include "engine/core/Math.hpp"

struct KivMath {
    static constexpr float HALF_PI = PI / 2, QUARTER_PI = PI / 4, EIGHTH_PI = PI / 8,
                           ONE_AND_HALF_PI = PI * 1.5f, TWO_PI = PI * 2;

    static bool InRadius(Vec3 point, Vec3 center, float radius);         // the edge is outside
    static float IncrementTowards(float n, float target, float accel);   // per real second, never past it

    // From one range to the other; values outside stay outside.
    static float Remap(float value, float range1Min, float range1Max, float range2Min, float range2Max) {
        return (value - range1Min) / (range1Max - range1Min) * (range2Max - range2Min) + range2Min;
    }
    static float Remap(float value, Vec2 range1, Vec2 range2) {
        return Remap(value, range1.x, range1.y, range2.x, range2.y);
    }
    // The same, held within the second range.
    static float RemapNormalized(float value, float range1Min, float range1Max, float range2Min,
                                 float range2Max) {
        return Lerp(range2Min, range2Max, (value - range1Min) / (range1Max - range1Min));
    }
    static float RemapClamped(float value, float range1Min, float range1Max, float range2Min,
                              float range2Max) {
        return RemapNormalized(value, range1Min, range1Max, range2Min, range2Max);
    }

    // How far the value has come, 0 to 1. A way without length is behind it.
    static float Share(float value, float from, float to) {
        return from == to ? 1 : Clamp01((value - from) / (to - from));
    }
    // Rises from 0 to `length` and falls again, over and over.
    static float PingPong(float t, float length) {
        return length - std::abs(std::fmod(t, 2 * length) - length);
    }

    // From 1000 samples for each unit between its ends, at most 10000, and 0 when they meet.
    static float Bezier2DLength(Vec3 start, Vec3 mid, Vec3 end);
    // Where the sample of that index lies between 0 and 1; a single one at the start.
    static float ShareOf(int index, int count) { return count > 1 ? float(index) / float(count - 1) : 0; }
    static Vec3 QuardBezierPoint(float t, Vec3 start, Vec3 mid, Vec3 end) {
        const float u = 1 - t;
        return u * u * start + 2 * t * u * mid + t * t * end;
    }
};
