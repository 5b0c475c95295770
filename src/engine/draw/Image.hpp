#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

// Memory whose owner writes all of it at once: clearing a large picture first takes longer than decoding it.
template <class T> struct Uncleared : std::allocator<T> {
    template <class U> struct rebind { using other = Uncleared<U>; };
    template <class U> void construct(U* at) noexcept { ::new (static_cast<void*>(at)) U; }
    template <class U, class... Arguments> void construct(U* at, Arguments&&... arguments) {
        ::new (static_cast<void*>(at)) U(std::forward<Arguments>(arguments)...);
    }
};

// Pixels in memory: red, green, blue, alpha with a byte each, alpha not multiplied in, the top row first.
struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t, Uncleared<uint8_t>> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * height * 4) {}
    explicit operator bool() const { return width > 0; }
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * width + x) * 4]; }

    // PNG or JPEG. The picture is empty when the bytes are neither, damaged, or unreasonably large.
    static Image Decode(std::span<const uint8_t> bytes);
    // One of that size, also when the bytes of the file hold none.
    static Image DecodeOrEmpty(std::span<const uint8_t> bytes, const std::string& path, int width,
                               int height);
    // Width and height as the first bytes of a PNG say; none for anything else.
    static std::optional<std::pair<int, int>> SizeOfPng(std::span<const uint8_t> bytes);
    std::vector<uint8_t> ToPng() const;
};
