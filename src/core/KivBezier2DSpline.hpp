#pragma once
#include "core/KivBezier2.hpp"

struct KivCurveInfo {
    float totalDist = 0;                // its own length
    float startDist = 0, endDist = 0;   // along the spline
    int startIndex = 0, midIndex = 0, endIndex = 0;
};

// Curves in a chain: curve k has the points 2k to 2k + 2. Each takes an equal share of the time from 0 to 1.
class KivBezier2DSpline {
public:
    std::vector<Vec3> points;
    std::optional<std::vector<Vec3>> segmentPoints;   // of the last Segment; a spline from a file has none
    float totalDist = 0;
    int curIndex = 0;   // these three: what the last EvaluateDist found
    float curLineDist = 0, curLineProgress = 0;
    // Made when it is first needed: after a change, call CalculateLength.
    std::vector<KivCurveInfo> minMaxDists;

    KivBezier2DSpline() = default;
    KivBezier2DSpline(Vec3 start, Vec3 end);

    int Count() const { return int(points.size()); }
    int CurveCount() const { return Count() / 2; }
    Vec3& operator[](int i) { return points.at(size_t(i)); }
    Vec3 operator[](int i) const { return points.at(size_t(i)); }
    Vec3 LastPoint() const { return (*this)[Count() - 1]; }
    void SetFirstPoint(Vec3 position) { (*this)[0] = position; }
    void SetLastPoint(Vec3 position) { (*this)[Count() - 1] = position; }
    void AddCurve(Vec3 end);   // a straight one
    void RemoveCurve();        // the last, unless it is the only one

    Vec3 Evaluate(float time) const;
    int GetCurveIndex(float time) const;

    void CalculateLength();
    // Beyond the end: the end. Below 0: the start of the last curve.
    void EvaluateDist(float curDist, Vec3& position, float& progress);
    void EvaluateDistFromProgress(float progress, float& distanceOnSpline);
    Vec3 SplineCurveEvaluate(int curveIndex, float dist) const;

    void Segment(int segCount);   // for each curve; their shared points are listed twice
    int ClosestSegmentIndex(Vec3 point) const;
    Vec3 ClosestSegmentPoint(Vec3 point) const;

    // The point at that height, of a spline that rises. The position itself when none is found.
    Vec3 LocalPosFromY(Vec3 localPosition, float& finalProgress) const;

private:
    KivBezier2 CurveAt(int index) const;
    float TimeWithin(int curveIndex, float time) const;
};
