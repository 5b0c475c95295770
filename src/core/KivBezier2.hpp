#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class LineRenderer;
struct Curve;

// A curve from A to C that bends towards B.
class KivBezier2 {
public:
    Vec3 A, B, C;

    KivBezier2(Vec3 start, Vec3 mid, Vec3 end) : A(start), B(mid), C(end) {}
    // The middle point lies halfway, moved by the offsets.
    KivBezier2(Vec3 start, Vec3 end, float midXOffset, float midYOffset);

    Vec3 Evaluate(float t) const;
    float Length() const;   // measured at each call
    void DrawUsingLineRenderer(const Ref<LineRenderer>& renderer, int iterations) const;

    // These replace what the list holds by that many samples at even steps.
    static void GetPointsFromCurve(const KivBezier2& curve, std::vector<Vec2>& points, int pointCount);
    static void GetPathSpeedModifiers(std::vector<float>& speedModifiers, int count, float start, float end);
    static void GetPathSpeedModifiers(std::vector<float>& speedModifiers, int count, const Curve& curve);
};
