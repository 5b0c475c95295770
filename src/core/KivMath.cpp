/*
 * Distance tests, stepping towards a target and the measured length of a quadratic Bezier curve.
 */
#include "core/KivMath.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Clock.hpp"

constexpr float SAMPLES_PER_UNIT = 1000;
constexpr float MOST_SAMPLES = 10000;   // finer steps only measure the rounding of the points

bool KivMath::InRadius(Vec3 point, Vec3 center, float radius) {
    return SqrDistanceToV3(point, center) < radius * radius;
}

float KivMath::IncrementTowards(float n, float target, float accel) {
    if (n == target) return n;
    const float step = accel * Clock::unscaledDt;
    // From 9 towards 10 with a step of 3 this gives 10, not 12.
    return target > n ? std::min(n + step, target) : std::max(n - step, target);
}

float KivMath::Bezier2DLength(Vec3 start, Vec3 mid, Vec3 end) {
    const float wanted = glm::distance(start, end) * SAMPLES_PER_UNIT;
    // Written as a negation so that NaN ends here too. Ends within 0.001 of each other give 0,
    // wherever mid lies.
    if (!(wanted > 1)) return 0;
    const float samples = std::min(wanted, MOST_SAMPLES);
    // Summed in double, as thousands of tiny steps would lose precision in float.
    double length = 0;
    Vec3 before = start;
    for (int i = 1; float(i) <= samples; ++i) {
        const Vec3 point = QuardBezierPoint(float(i) / samples, start, mid, end);
        length += glm::distance(std::exchange(before, point), point);
    }
    return float(length);
}
