#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct Insets {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const Insets&) const = default;
};

// Pixels with premultiplied alpha, 0xAARRGGBB, from the top left.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Picture() = default;
    Picture(int w, int h) : width(w), height(h), pixels(size_t(w) * h) {}
    uint32_t& At(int x, int y) { return pixels[size_t(y) * width + x]; }
    uint32_t At(int x, int y) const { return pixels[size_t(y) * width + x]; }
};

struct ViewBox {
    float x = 0, y = 0, width = 32, height = 32;
};

constexpr uint32_t INK = 0xFF1A1038;

// Draws SVG markup (without the <svg> around it). `scale`: pixels per unit of the view box.
Picture Render(std::string_view markup, ViewBox view, float scale);
// The same onto what the picture holds, which the view box fills. Enough for plain shapes, and much faster.
void RenderOver(Picture& picture, std::string_view markup, ViewBox view);
// Puts a line of this width in pixels around everything that is drawn. The picture needs that much room at its edges.
void AddOutline(Picture& picture, float width, uint32_t color = INK);
// Leaves only the shape.
void FillWithInk(Picture& picture);
void RoundCorners(Picture& picture, float radius);
void FillWithWhite(Picture& picture);
// Cuts off empty edges and returns how much was cut.
Insets Trim(Picture& picture);
void CopyInto(Picture& target, const Picture& source, int x, int y);
void DrawOver(Picture& target, const Picture& source, int x, int y);
uint32_t Over(uint32_t top, uint32_t bottom);
// Mixed of the four nearest pixels; empty outside.
uint32_t Between(const Picture& picture, float x, float y);

void SavePng(const Picture& picture, const std::string& path);   // the file holds straight alpha
Picture LoadPng(const std::string& path);
