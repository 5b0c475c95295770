#pragma once
#include "engine/core/Math.hpp"
#include <array>

enum class eFogMode { None, Linear, Exponential, ExponentialSquared };

// What falls on materials with the keyword _LIT.
struct Lighting {
    Color ambient;
    eFogMode fogMode = eFogMode::None;
    Color fogColor;
    float fogStart = 0, fogEnd = 100;   // of linear fog: distances from the camera
    float fogDensity = 0.01f;           // of the others

    struct Source {
        Vec3 place{0};
        float range = 0;   // 0 = off
        Color color;       // times its intensity
        Vec3 aim{0, 0, 1};
        float halfAngle = 180;   // of a spot, degrees
    };
    std::array<Source, 4> sources;
};
