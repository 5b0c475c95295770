#pragma once
#include "engine/core/Math.hpp"
#include <cstdint>

// What every picture is made of: interface, text, sprites, skeletons, particles and meshes.
struct Vertex {
    Vec3 position;
    Vec2 uv;          // 0, 0 is the top left of the texture
    uint32_t color;   // see PackColor
    Vec2 effect;      // x 1 = grey, y = share of white mixed in
};

// Red in the lowest byte; alpha is not multiplied in.
constexpr uint32_t PackColor(Color c) {
    const auto byte = [](float v) { return uint32_t(Clamp01(v) * 255 + 0.5f); };
    return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}
