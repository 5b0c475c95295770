#pragma once
#include "engine/core/Random.hpp"

struct KivRandom {
    static bool Bool() { return Random::shared.Range(0, 2) == 1; }
    static int Sign() { return Bool() ? 1 : -1; }
    static bool RollChance(float chance) { return chance >= Random::shared.Value(); }   // 0 to 1
    static float RangeInclusive(float a, float b) { return Random::shared.Range(a, b); }
    static int RangeInclusive(int a, int b) { return Random::shared.Range(a, b + 1); }
    static int RangeExclusive(int a, int b) { return Random::shared.Range(a, b); }
    static bool RollChance100(float percent) { return percent >= RangeInclusive(0.0f, 100.0f); }
    static float Neg1To1() { return 2 * Random::shared.Value() - 1; }
    static uint64_t NextInt64();

    // An index from startIndex on. The first positive weight wins one draw more than its share.
    static int GetWeightedChoice(std::span<const int> weights, int startIndex = 0);
    // A grid, column by column, whose lower left corner is the centre; each point moved by up to `radius` cells.
    static std::vector<Vec3> ScatterPoints(float centerX, float centerY, float width, float height, int rows,
                                           int cols, float radius);
};
