/*
 * Builds a chain of three-point curves and finds places on it by time, by travelled distance, by
 * height or by nearness to a point. Time questions read the points directly. Distance questions go
 * through the table that CalculateLength fills, which the two EvaluateDist methods make for
 * themselves only while it is empty. Nearness questions search the samples that the last Segment
 * call stored, so Segment has to run first.
 */
#include "core/KivBezier2DSpline.hpp"
#include "core/ListExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KivCurveInfo, void, totalDist, startDist, endDist, startIndex, midIndex, endIndex)
KV_RECORD(KivBezier2DSpline, void, points, totalDist, curIndex, curLineDist, curLineProgress, minMaxDists)

constexpr int HEIGHT_TRIES = 21;
constexpr float HEIGHT_TOLERANCE = 0.1f;

KivBezier2DSpline::KivBezier2DSpline(Vec3 start, Vec3 end) : points{start}, segmentPoints(std::in_place) {
    AddCurve(end);
}

void KivBezier2DSpline::AddCurve(Vec3 end) { AddMultiple(points, {MidPoint(LastPoint(), end), end}); }

void KivBezier2DSpline::RemoveCurve() {
    if (Count() > 3) points.resize(points.size() - 2);
}

KivBezier2 KivBezier2DSpline::CurveAt(int index) const {
    return {(*this)[2 * index], (*this)[2 * index + 1], (*this)[2 * index + 2]};
}
int KivBezier2DSpline::GetCurveIndex(float time) const {
    // Time 1 would give an index one past the end, so it is held at the last curve. With two
    // curves, 0.75 becomes 1.5: index 1, and TimeWithin(1, 0.75) leaves 0.5 inside that curve.
    return std::min(int(TimeWithin(0, time)), CurveCount() - 1);
}
float KivBezier2DSpline::TimeWithin(int curveIndex, float time) const {
    return Clamp01(time) * float(CurveCount()) - float(curveIndex);
}

Vec3 KivBezier2DSpline::Evaluate(float time) const {
    const int index = GetCurveIndex(time);
    return CurveAt(index).Evaluate(TimeWithin(index, time));
}

void KivBezier2DSpline::CalculateLength() {
    totalDist = 0;
    minMaxDists.clear();
    for (int k = 0; k < CurveCount(); ++k) {
        const float length = CurveAt(k).Length();
        minMaxDists.push_back({length, totalDist, totalDist + length, 2 * k, 2 * k + 1, 2 * k + 2});
        totalDist += length;
    }
}

void KivBezier2DSpline::EvaluateDist(float curDist, Vec3& position, float& progress) {
    if (minMaxDists.empty()) CalculateLength();
    progress = curDist / totalDist;
    curIndex = LastIndex(minMaxDists);
    for (int k = 0; const KivCurveInfo& info : minMaxDists) {
        // No break here: a distance on a shared border fits both curves and the later one wins.
        // With lengths 2 and 3, distance 2 gives curve 1 at progress 0.
        if (info.startDist <= curDist && curDist <= info.endDist) curIndex = k;
        ++k;
    }
    const KivCurveInfo& info = minMaxDists.at(size_t(curIndex));
    curLineDist = info.totalDist;
    curLineProgress = curLineDist > 0 ? Clamp01((curDist - info.startDist) / curLineDist) : 0;
    position = CurveAt(curIndex).Evaluate(curLineProgress);
}

void KivBezier2DSpline::EvaluateDistFromProgress(float progress, float& distanceOnSpline) {
    if (minMaxDists.empty()) CalculateLength();
    const int index = GetCurveIndex(progress);
    const KivCurveInfo& info = ClampedElement(minMaxDists, index);
    // Equal times need not be equal distances. With lengths 2 and 3, progress 0.75 is halfway
    // along curve 1, so 2 + 0.5 * 3 = 3.5, which EvaluateDist reports as 3.5 / 5 = 0.7.
    distanceOnSpline = info.startDist + TimeWithin(index, progress) * info.totalDist;
}

Vec3 KivBezier2DSpline::SplineCurveEvaluate(int curveIndex, float dist) const {
    const float length = minMaxDists.at(size_t(curveIndex)).totalDist;
    return CurveAt(curveIndex).Evaluate(length > 0 ? Clamp01(dist / length) : 0);
}

void KivBezier2DSpline::Segment(int segCount) {
    if (!segmentPoints) return;
    segmentPoints->clear();
    const int steps = std::max(segCount, 1);
    for (int k = 0; k < CurveCount(); ++k)
        for (int j = 0; j <= steps; ++j)
            segmentPoints->push_back(CurveAt(k).Evaluate(float(j) / float(steps)));
}

int KivBezier2DSpline::ClosestSegmentIndex(Vec3 point) const {
    const std::vector<Vec3>& all = segmentPoints.value();
    // The first of equally near samples wins, so a shared point counts as the end of the earlier
    // curve.
    const auto nearest = std::ranges::min_element(all, {}, [&](Vec3 p) { return SqrDistanceToV3(p, point); });
    return int(CheckedIndex(all, int(nearest - all.begin())));
}

Vec3 KivBezier2DSpline::ClosestSegmentPoint(Vec3 point) const {
    return segmentPoints.value()[size_t(ClosestSegmentIndex(point))];
}

Vec3 KivBezier2DSpline::LocalPosFromY(Vec3 localPosition, float& finalProgress) const {
    const float y = localPosition.y;
    if (y > Evaluate(1).y) return Evaluate(finalProgress = 1);
    if (y < Evaluate(0).y) return Evaluate(finalProgress = 0);
    // Halving search: comparing heights picks the direction, hence the need for a spline that
    // rises. With heights growing evenly from 0 to 8 and y = 6, 0.5 gives 4, the step shrinks to
    // 0.25 and 0.75 hits.
    float step = finalProgress = 0.5f;
    for (int i = 0; i < HEIGHT_TRIES; ++i) {
        const Vec3 point = Evaluate(finalProgress);
        if (std::abs(y - point.y) < HEIGHT_TOLERANCE) return point;
        step /= 2;
        finalProgress += y > point.y ? step : -step;
    }
    return localPosition;
}
