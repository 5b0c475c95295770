#pragma once
#include "engine/core/Math.hpp"

// A curve from A to C that bends towards B.
class KivBezier2 {
public:
    Vec3 A, B, C;

    KivBezier2(Vec3 start, Vec3 mid, Vec3 end) : A(start), B(mid), C(end) {}
    // The middle point lies halfway, moved by the offsets.
    KivBezier2(Vec3 start, Vec3 end, float midXOffset, float midYOffset);

    Vec3 Evaluate(float t) const;
};
