#pragma once
#include "engine/draw/Image.hpp"
#include <functional>

class DrawList;

// Draws without a display and hands back what a player would see; x to the right, y up, one unit a pixel.
Image DrawPicture(int width, int height, const std::function<void(DrawList&)>& fill);

// What the cameras of the scene see.
Image DrawScene(int width, int height);

// Near enough for the small differences between graphics drivers.
bool IsNear(const uint8_t* pixel, int red, int green, int blue, int tolerance = 4);

// For a person to look at, in the folder named by the variable SHOTS; nothing without it.
void KeepPicture(const Image& image, const char* name);
