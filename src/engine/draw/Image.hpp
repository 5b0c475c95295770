#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <utility>
#include <vector>

// Pixels in memory: red, green, blue, alpha with a byte each, alpha not multiplied in, the top row first.
struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    explicit operator bool() const { return width > 0; }
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * width + x) * 4]; }

    // PNG or JPEG. The picture is empty when the bytes are neither, damaged, or unreasonably large.
    static Image Decode(std::span<const uint8_t> bytes);
    // Width and height as the first bytes of a PNG say; none for anything else.
    static std::optional<std::pair<int, int>> SizeOfPng(std::span<const uint8_t> bytes);
    std::vector<uint8_t> ToPng() const;
    Image Scaled(int newWidth, int newHeight) const;   // averages when it gets smaller
};
