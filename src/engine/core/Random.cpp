/*
 * Draws numbers and points from one Mersenne Twister, so the order of calls decides the results.
 */
#include "engine/core/Random.hpp"

Random Random::shared(std::random_device{}());

int Random::Range(int from, int below) {
    if (below <= from) return from;
    const uint64_t count = uint64_t(int64_t(below) - from);
    // Scales 32 random bits: a draw of 2^31 with count 6 gives 3.
    return int(from + int64_t((uint64_t(engine()) * count) >> 32));
}

float Random::Range(float from, float to) {
    return from + (to - from) * float(double(engine()) / double(std::mt19937::max()));
}

Vec2 Random::InUnitCircle() {
    // The root spreads points evenly over the area instead of crowding the center.
    const float angle = Range(0.0f, 2 * PI), distance = std::sqrt(Value());
    return {std::cos(angle) * distance, std::sin(angle) * distance};
}

Vec3 Random::InUnitSphere() {
    Vec3 p;
    do p = {Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    while (glm::dot(p, p) > 1);
    return p;
}
