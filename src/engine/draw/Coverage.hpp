#pragma once
#include "engine/core/Math.hpp"
#include <array>
#include <map>
#include <span>
#include <vector>

struct Image;

// Where a picture shows anything at all. Without a graphics card a clear pixel costs as much as any other, and rings,
// rays and bursts are mostly clear.
class Coverage {
public:
    explicit Coverage(const Image& small);   // the smallest copy that is ever drawn

    // Rectangles that hold all that is seen between two places of the picture, in shares of the way from one to the other.
    std::span<const Rect> Pieces(Vec2 from, Vec2 to);

private:
    bool ShowsAnything(Vec2 from, Vec2 to) const;

    int width, height;
    std::vector<bool> seen;   // by pixel
    std::map<std::array<float, 4>, std::vector<Rect>> known;
};
