#pragma once
#include "engine/core/Math.hpp"
#include <random>

// A source of random numbers. `Random::shared` serves the whole game and follows `--seed`.
class Random {
public:
    explicit Random(uint32_t seed) : engine(seed) {}
    static Random shared;

    void Seed(uint32_t seed) { engine.seed(seed); }
    uint32_t Next() { return engine(); }
    int Range(int from, int below);      // [from, below); `from` when the range is empty
    float Range(float from, float to);   // both ends included
    float Value() { return Range(0.0f, 1.0f); }
    Vec2 InUnitCircle();
    Vec3 InUnitSphere();

private:
    std::mt19937 engine;
};
