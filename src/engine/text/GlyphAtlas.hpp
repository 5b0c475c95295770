#pragma once
#include "engine/core/Math.hpp"
#include <cstdint>

class FontFace;
class Texture;

// The drawn shape of a letter: pixels in the atlas, and where they lie around the letter's origin.
struct Glyph {
    Rect uv;             // y grows downwards
    Vec2 corner, size;   // in pixels: lower left corner, y up; nothing to draw when the size is 0
};

// How a letter is drawn, in pixels.
struct GlyphStyle {
    int size = 0;
    float edge = 0;   // how far the shape is widened on all sides; 0 is the letter itself
    int drop = 0;     // how far it is drawn out downwards
};

// Every letter that was ever drawn, once in each style.
struct GlyphAtlas {
    static const Glyph& Find(const FontFace& face, uint32_t glyph, const GlyphStyle& style);
    static const Texture& Picture();
    static Vec2 WhitePoint();   // uv, for lines

    // Grows when the atlas was full and began anew: all places in it are void, and texts must be filled again.
    static int Generation();
};
