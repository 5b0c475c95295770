/*
 * Turns SVG markup into pixels through librsvg and cairo, reworks those pixels and moves them to
 * and from PNG files. Channels in memory are already multiplied by alpha, so blending, averaging
 * and fading treat all four alike, and the PNG functions convert at the border. The editing
 * functions change the picture they get, so their order matters: an outline needs the empty edges
 * that Trim takes away.
 */
#include "Picture.hpp"
#include <algorithm>
#include <cmath>
#include <librsvg/rsvg.h>
#include <png.h>
#include <stdexcept>

namespace {

uint32_t Alpha(uint32_t pixel) { return pixel >> 24; }

// Fades all four channels together, which keeps the colour premultiplied. Adding 127 rounds to the
// nearest value, and an alpha of 255 changes nothing.
uint32_t Scaled(uint32_t pixel, uint32_t alpha) {
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8) out |= ((pixel >> shift & 255) * alpha + 127) / 255 << shift;
    return out;
}

}   // namespace

// The bottom shows through by what the top's alpha leaves: half white 0x80808080 over opaque white
// gives 128 + 127 = 255. The clamp matters for a channel larger than its alpha, which would
// otherwise spill into the next channel.
uint32_t Over(uint32_t top, uint32_t bottom) {
    if (!top) return bottom;
    const uint32_t rest = 255 - Alpha(top);
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8)
        out |= std::min(255u, (top >> shift & 255) + ((bottom >> shift & 255) * rest + 127) / 255) << shift;
    return out;
}

// Pixel centres lie at .5, so x = 0.5 gives column 0 unmixed, while x = 0 mixes it evenly with the
// empty column -1. That makes the picture fade out at its edges.
uint32_t Between(const Picture& picture, float x, float y) {
    const int left = int(std::floor(x - 0.5f)), top = int(std::floor(y - 0.5f));
    if (left < -1 || left >= picture.width) return 0;
    const auto at = [&](int column, int row) {
        const bool inside = column >= 0 && row >= 0 && column < picture.width && row < picture.height;
        return inside ? picture.At(column, row) : 0;
    };
    // Two channels share one multiplication: each has a spare byte above it.
    const auto mixed = [](uint32_t a, uint32_t b, float share) {
        constexpr uint32_t EVEN = 0x00FF00FF;
        // The shares add up to 256, so a channel's sum is at most 255 * 256 and stays within its
        // 16 bits. With a share of 0.25, 100 and 200 give (100 * 192 + 200 * 64) >> 8 = 125.
        const uint32_t ofB = uint32_t(share * 256), ofA = 256 - ofB;
        return (((a & EVEN) * ofA + (b & EVEN) * ofB) >> 8 & EVEN) |
               (((a >> 8 & EVEN) * ofA + (b >> 8 & EVEN) * ofB) & ~EVEN);
    };
    const float across = x - 0.5f - float(left);
    return mixed(mixed(at(left, top), at(left + 1, top), across),
                 mixed(at(left, top + 1), at(left + 1, top + 1), across), y - 0.5f - float(top));
}

static Picture HalfSize(const Picture& from) {
    Picture to(from.width / 2, from.height / 2);
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x) {
            const uint32_t four[] = {from.At(2 * x, 2 * y), from.At(2 * x + 1, 2 * y),
                                     from.At(2 * x, 2 * y + 1), from.At(2 * x + 1, 2 * y + 1)};
            for (int shift = 0; shift < 32; shift += 8) {
                // Starting at 2 rounds the division by four. Premultiplied channels can be
                // averaged directly, as empty pixels add no colour of their own.
                uint32_t sum = 2;
                for (uint32_t pixel : four) sum += pixel >> shift & 255;
                to.At(x, y) |= sum / 4 << shift;
            }
        }
    return to;
}

Picture Render(std::string_view markup, ViewBox view, float scale) {
    // Twice the size, then halved: the soft inner shadows of the drawings have hard pixel edges.
    Picture picture(2 * std::max(1, int(std::lround(view.width * scale))),
                    2 * std::max(1, int(std::lround(view.height * scale))));
    RenderOver(picture, markup, view);
    return HalfSize(picture);
}

void RenderOver(Picture& picture, std::string_view markup, ViewBox view) {
    char head[256];
    std::snprintf(head, sizeof head,
                  "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
                  "width=\"%d\" height=\"%d\" viewBox=\"%g %g %g %g\">",
                  picture.width, picture.height, view.x, view.y, view.width, view.height);
    const std::string svg = head + std::string(markup) + "</svg>";

    GError* error = nullptr;
    RsvgHandle* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    // The surface borrows the picture's memory, so drawing lands in it directly and the vector
    // must not be resized meanwhile. ARGB32 is premultiplied in a native 32-bit word, just as the
    // picture stores it.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(picture.pixels.data()), CAIRO_FORMAT_ARGB32, picture.width,
        picture.height, picture.width * 4);
    cairo_t* context = cairo_create(surface);
    const RsvgRectangle place{0, 0, double(picture.width), double(picture.height)};
    const bool drawn = handle && rsvg_handle_render_document(handle, context, &place, &error);
    // Copied before the error is freed, so that everything is released by the time of the throw.
    const std::string reason = error ? error->message : "";
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    if (handle) g_object_unref(handle);
    g_clear_error(&error);
    if (!drawn) throw std::runtime_error("a drawing failed: " + reason);
}

// Spreads the alpha of rim pixels over a disc and lays the colour beneath the drawing. With a
// width of 2 the reach is 3: a neighbour at distance 1 gets full strength, at distance 2 half, at
// distance 3 nothing.
void AddOutline(Picture& picture, float width, uint32_t color) {
    const int w = picture.width, h = picture.height, reach = int(std::ceil(width + 0.5f));
    // How much a neighbour in this distance gets of a pixel's alpha: full inside, fading over the last pixel.
    std::vector<uint8_t> disc(size_t(2 * reach + 1) * (2 * reach + 1));
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x)
            disc[size_t(y + reach) * (2 * reach + 1) + x + reach] =
                uint8_t(255 * std::clamp(width + 0.5f - std::hypot(float(x), float(y)), 0.0f, 1.0f));

    // Kept apart from the picture, so that pixels visited later still see the drawing's own alpha.
    // Overlapping discs take the maximum; adding them up would thicken the soft edge.
    std::vector<uint8_t> line(picture.pixels.size());
    const auto alphaAt = [&](int x, int y) {
        return x < 0 || y < 0 || x >= w || y >= h ? 0 : Alpha(picture.At(x, y));
    };
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            const uint32_t alpha = alphaAt(x, y);
            if (!alpha) continue;
            line[size_t(y) * w + x] = std::max(line[size_t(y) * w + x], uint8_t(alpha));
            // Only the rim reaches beyond the drawing.
            if (alphaAt(x - 1, y) >= alpha && alphaAt(x + 1, y) >= alpha && alphaAt(x, y - 1) >= alpha &&
                alphaAt(x, y + 1) >= alpha)
                continue;
            for (int dy = std::max(-reach, -y); dy <= std::min(reach, h - 1 - y); ++dy) {
                const uint8_t* from = &disc[size_t(dy + reach) * (2 * reach + 1) + reach];
                uint8_t* to = &line[size_t(y + dy) * w + x];
                for (int dx = std::max(-reach, -x); dx <= std::min(reach, w - 1 - x); ++dx)
                    to[dx] = std::max(to[dx], uint8_t(from[dx] * alpha / 255));
            }
        }
    // The line goes under the drawing, so soft edge pixels blend into it: an alpha of 128 over a
    // line of 128 becomes 192.
    for (size_t i = 0; i < line.size(); ++i)
        if (line[i]) picture.pixels[i] = Over(picture.pixels[i], Scaled(color, line[i]));
}

void FillWithInk(Picture& picture) {
    for (uint32_t& pixel : picture.pixels) pixel = Scaled(INK, Alpha(pixel));
}

void RoundCorners(Picture& picture, float radius) {
    // How far a pixel's centre lies past the straight part of the side, towards the corner. With
    // size 100 and radius 10, pixel 0 gives 49.5 - 40 = 9.5, and the middle gives 0.
    const auto beyond = [&](int at, int size) {
        return std::max(0.0f, std::abs(at + 0.5f - size / 2.0f) - (size / 2.0f - radius));
    };
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            // Beside a straight side one distance is 0, so 10.5 - 9.5 = 1 keeps the pixel whole.
            // In the corner both are 9.5, their hypotenuse is about 13.4, and the pixel vanishes.
            const float inside =
                radius + 0.5f - std::hypot(beyond(x, picture.width), beyond(y, picture.height));
            picture.At(x, y) = Scaled(picture.At(x, y), uint32_t(255 * std::clamp(inside, 0.0f, 1.0f)));
        }
}

void FillWithWhite(Picture& picture) {
    for (uint32_t& pixel : picture.pixels) pixel = Scaled(0xFFFFFFFF, Alpha(pixel));
}

Insets Trim(Picture& picture) {
    int left = picture.width, right = -1, top = picture.height, bottom = -1;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (Alpha(picture.At(x, y)) > 1) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = std::max(bottom, y);
            }
    if (right < 0) left = right = top = bottom = 0;   // nothing drawn: one empty pixel stays
    Picture cut(right - left + 1, bottom - top + 1);
    for (int y = 0; y < cut.height; ++y) std::copy_n(&picture.At(left, top + y), cut.width, &cut.At(0, y));
    // Must be worked out before the move below, which replaces the picture's size. In a height of
    // 10 with the last drawn row 7, the bottom inset is 2.
    const Insets insets{left, picture.height - 1 - bottom, picture.width - 1 - right, top};
    picture = std::move(cut);
    return insets;
}

// Replaces pixels, empty ones included, and does not clip: the source has to fit into the target
// at this place.
void CopyInto(Picture& target, const Picture& source, int x, int y) {
    for (int row = 0; row < source.height; ++row)
        std::copy_n(&source.pixels[size_t(row) * source.width], source.width, &target.At(x, y + row));
}

void DrawOver(Picture& target, const Picture& source, int x, int y) {
    // Clips to both pictures: with y = -3 the drawing starts at the source's row 3.
    for (int row = std::max(0, -y); row < std::min(source.height, target.height - y); ++row)
        for (int column = std::max(0, -x); column < std::min(source.width, target.width - x); ++column) {
            uint32_t& pixel = target.At(x + column, y + row);
            pixel = Over(source.At(column, row), pixel);
        }
}

void SavePng(const Picture& picture, const std::string& path) {
    std::vector<uint8_t> bytes(picture.pixels.size() * 4);
    for (size_t i = 0; i < picture.pixels.size(); ++i) {
        const uint32_t pixel = picture.pixels[i], alpha = Alpha(pixel);
        // Undoes the premultiplication, rounding to nearest: 64 at alpha 128 becomes 128. Pixels
        // without alpha are skipped, which avoids a division by zero and leaves them black.
        for (int channel = 0; alpha && channel < 3; ++channel)
            bytes[i * 4 + channel] =
                uint8_t(std::min(255u, ((pixel >> (16 - 8 * channel) & 255) * 255 + alpha / 2) / alpha));
        bytes[i * 4 + 3] = uint8_t(alpha);
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.width);
    image.height = png_uint_32(picture.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    if (!png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr))
        throw std::runtime_error("cannot write " + path + ": " + image.message);
}

Picture LoadPng(const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, path.c_str()))
        throw std::runtime_error("cannot read " + path + ": " + image.message);
    // On a little-endian machine these bytes read as 0xAARRGGBB, the order that the pixels have in
    // memory.
    image.format = PNG_FORMAT_BGRA;
    Picture picture(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr))
        throw std::runtime_error("cannot read " + path + ": " + image.message);
    // Alpha is set to 255 first because Scaled multiplies it too: 128 would otherwise end up as
    // 64.
    for (uint32_t& pixel : picture.pixels) pixel = Scaled(pixel | 0xFF000000, Alpha(pixel));
    return picture;
}
