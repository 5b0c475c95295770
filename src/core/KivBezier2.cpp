/*
 * Fills lists with samples of a curve: its points, or speed modifiers along a path. The lists all
 * go through Sample, which passes each index's share of the count to a callback, while the point
 * and length formulas come from KivMath.
 */
#include "core/KivBezier2.hpp"
#include "core/KivMath.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Curve.hpp"
#include "engine/draw/LineRenderer.hpp"

// Both offsets count from the midpoint of start and end, not from start.
KivBezier2::KivBezier2(Vec3 start, Vec3 end, float midXOffset, float midYOffset)
    : KivBezier2(start, AddOffset(MidPoint(start, end), {midXOffset, midYOffset}), end) {}

Vec3 KivBezier2::Evaluate(float t) const { return KivMath::QuardBezierPoint(t, A, B, C); }
float KivBezier2::Length() const { return KivMath::Bezier2DLength(A, B, C); }

// Clearing first lets a caller reuse its list; a count of 0 or less leaves it empty.
template <class T, class F> static void Sample(std::vector<T>& samples, int count, F at) {
    samples.clear();
    for (int i = 0; i < count; ++i) samples.push_back(at(KivMath::ShareOf(i, count)));
}

void KivBezier2::DrawUsingLineRenderer(const Ref<LineRenderer>& renderer, int iterations) const {
    Sample(renderer->positions, iterations, [&](float t) { return Evaluate(t); });
}

// The points lose their z on the way into the list.
void KivBezier2::GetPointsFromCurve(const KivBezier2& curve, std::vector<Vec2>& points, int pointCount) {
    Sample(points, pointCount, [&](float t) { return curve.Evaluate(t); });
}

void KivBezier2::GetPathSpeedModifiers(std::vector<float>& speedModifiers, int count, float start,
                                       float end) {
    Sample(speedModifiers, count, [&](float t) { return Lerp(start, end, t); });
}

void KivBezier2::GetPathSpeedModifiers(std::vector<float>& speedModifiers, int count, const Curve& curve) {
    Sample(speedModifiers, count, [&](float t) { return curve.At(t); });
}
