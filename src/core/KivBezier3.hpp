#pragma once
#include "engine/core/Math.hpp"
#include <array>

// A curve from A to D that leaves towards B and arrives from C.
struct KivBezier3 {
    Vec3 A, B, C, D;

    Vec3 P(float t) const {
        return A + 3 * t * (B - A) + 3 * t * t * (A - 2.0f * B + C) +
               t * t * t * (D - 3.0f * C + 3.0f * B - A);
    }
    // The middle point of the KivBezier2 from A to D that meets this curve halfway.
    Vec3 Q() const { return (3.0f * B + 3.0f * C - A - D) / 4.0f; }

    std::array<KivBezier3, 2> SplitAt(float t) const {
        const Vec3 ab = Lerp(A, B, t), bc = Lerp(B, C, t), cd = Lerp(C, D, t), p = P(t);
        return {KivBezier3{A, ab, Lerp(ab, bc, t), p}, KivBezier3{p, Lerp(bc, cd, t), cd, D}};
    }
};
