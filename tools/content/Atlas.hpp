#pragma once
#include "Picture.hpp"
#include <string>
#include <vector>

// A picture with its names; README.md tells what border and padding mean.
struct AtlasSprite {
    std::vector<std::string> names;
    Picture picture;
    Insets border, padding;   // pixels
};

struct PackedPlace {
    int x = 0, y = 0;
};
// Places boxes without overlap into a rectangle and sets its size, which stays below MAX_ATLAS on each side.
std::vector<PackedPlace> Pack(const std::vector<std::pair<int, int>>& sizes, int& width, int& height);

constexpr int MAX_ATLAS = 4096;

// Writes path.png and path.atlas. `scale`: pixels per unit.
void WriteAtlas(const std::string& path, float scale, const std::vector<AtlasSprite>& sprites);
