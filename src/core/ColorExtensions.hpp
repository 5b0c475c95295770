#pragma once
#include "engine/core/Math.hpp"
#include <string>

constexpr Color SetAlpha(Color c, float alpha) { return {c.r, c.g, c.b, alpha}; }
constexpr Color Mult(Color c, float brightness) {
    return {c.r * brightness, c.g * brightness, c.b * brightness, c.a};
}

// Not limited: a channel above 1 gives more than 255, and more than two digits.
inline int RByte(Color c) { return RoundToInt(c.r * 255); }
inline int GByte(Color c) { return RoundToInt(c.g * 255); }
inline int BByte(Color c) { return RoundToInt(c.b * 255); }
inline int AByte(Color c) { return RoundToInt(c.a * 255); }
std::string RHex(Color c);
std::string GHex(Color c);
std::string BHex(Color c);
std::string AHex(Color c);
std::string RGBHex(Color c);
std::string RGBAHex(Color c);   // FF8000FF
