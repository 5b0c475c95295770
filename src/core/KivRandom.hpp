#pragma once
#include "engine/core/Random.hpp"

struct KivRandom {
    static bool Bool() { return Random::shared.Range(0, 2) == 1; }
    static int Sign() { return Bool() ? 1 : -1; }
    static bool RollChance(float chance) { return chance >= Random::shared.Value(); }   // 0 to 1
    static float RangeInclusive(float a, float b) { return Random::shared.Range(a, b); }
    static int RangeInclusive(int a, int b) { return Random::shared.Range(a, b + 1); }
};
