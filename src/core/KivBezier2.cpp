#include "core/KivBezier2.hpp"
#include "core/KivMath.hpp"
#include "core/VectorExtensions.hpp"

KivBezier2::KivBezier2(Vec3 start, Vec3 end, float midXOffset, float midYOffset)
    : KivBezier2(start, AddOffset(MidPoint(start, end), {midXOffset, midYOffset}), end) {}

Vec3 KivBezier2::Evaluate(float t) const { return KivMath::QuardBezierPoint(t, A, B, C); }
