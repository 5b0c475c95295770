#pragma once
#include "engine/core/Math.hpp"
#include <array>

// What falls on materials with the keyword _LIT.
struct Lighting {
    struct Source {
        Vec3 place{0};
        float range = 0;   // 0 = off
        Color color;       // times its intensity
        Vec3 aim{0, -1, 0};
        float halfAngle = 180;   // of a spot, degrees
    };
    Color ambient;
    Color fogColor{0, 0, 0, 0};   // alpha: how thick the fog gets
    float fogStart = 0, fogEnd = 1;
    std::array<Source, 4> sources;
};
