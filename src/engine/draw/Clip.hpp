#pragma once
#include "engine/core/Math.hpp"

// Limits drawing to a rectangle, or to everything around it.
struct Clip {
    Mat4 fromWorld{1};   // to the space of the rectangle
    Rect rect;
    Vec2 softness{0};   // within the rectangle, how far it takes to fade out
    bool outside = false;
    const Clip* next = nullptr;   // applies as well: up to three in all

    bool operator==(const Clip&) const = default;
};
