#pragma once
#include "engine/core/Math.hpp"
#include <string>

constexpr Color SetAlpha(Color c, float alpha) { return {c.r, c.g, c.b, alpha}; }
constexpr Color Mult(Color c, float brightness) {
    return {c.r * brightness, c.g * brightness, c.b * brightness, c.a};
}

std::string RGBAHex(Color c);   // FF8000FF
