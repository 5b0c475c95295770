#pragma once
#include "engine/core/Math.hpp"
#include <span>
#include <vector>

struct CurveKey {
    float time = 0, value = 0;
    float inSlope = 0, outSlope = 0;   // value per time, before and after the key
};

// A value over time: cubic between its keys, with the value of the first and last key outside them.
struct Curve {
    std::vector<CurveKey> keys;   // by rising time

    // Through the points (time, value) without swinging past any of them.
    static Curve Smooth(std::span<const Vec2> points);

    bool HasKeys() const { return !keys.empty(); }
    float At(float time) const;   // the time itself without keys, so that progress stays as it is
};

struct ColorKey {
    float time = 0;
    Color value;   // its alpha is not used
};
struct AlphaKey {
    float time = 0, value = 1;
};

// A colour over 0..1, with keys of its own for the alpha.
struct Gradient {
    std::vector<ColorKey> colors;
    std::vector<AlphaKey> alphas;

    Color At(float time) const;   // white and opaque where keys are missing
};

enum class eColorRange { OneColor, TwoColors, OneGradient, TwoGradients };

// What particles choose their colour from.
struct ColorRange {
    eColorRange mode = eColorRange::OneColor;
    Color color, otherColor;
    Gradient gradient, otherGradient;

    Color At(float time, float share) const;   // share: 0 takes the first of two, 1 the other
};
