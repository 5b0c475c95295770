/*
 * Draws from the shared random generator: 64-bit numbers, weighted choices and scattered grid
 * points.
 */
#include "core/KivRandom.hpp"
#include "core/ListExtensions.hpp"
#include "core/VectorExtensions.hpp"

uint64_t KivRandom::NextInt64() {
    // Drawn in a statement of its own, which fixes that the first draw fills the low half.
    const uint64_t low = Random::shared.Next();
    return uint64_t(Random::shared.Next()) << 32 | low;
}

int KivRandom::GetWeightedChoice(std::span<const int> weights, int startIndex) {
    if (weights.empty()) return Log::Error("Error: Return Choice outside of array - 0"), -1;
    if (startIndex > LastIndex(weights)) return 0;
    const auto taking = weights.subspan(CheckedIndex(weights, startIndex));
    int left = RangeInclusive(0, GetSum(taking));
    // Weights are taken off the draw until it is used up. For weights 1 and 3 the draw is 0 to 4:
    // 0 and 1 choose the first, 2 to 4 the second. Weights of 0 are passed over, and if none is
    // positive the last index is the answer.
    const int chosen = IndexOf(taking, [&](int weight) { return weight > 0 && (left -= weight) <= 0; });
    return chosen < 0 ? LastIndex(weights) : startIndex + chosen;
}

std::vector<Vec3> KivRandom::ScatterPoints(float centerX, float centerY, float width, float height, int rows,
                                           int cols, float radius) {
    std::vector<Vec3> points;
    for (int column = 0; column < cols; ++column) {
        for (int row = 0; row < rows; ++row) {
            const Vec2 cell = RandomXYOffset(Vec2(column, row), radius, radius);
            points.emplace_back(Vec2(centerX, centerY) + Vec2(width, height) / Vec2(cols, rows) * cell, 0);
        }
    }
    return points;
}
