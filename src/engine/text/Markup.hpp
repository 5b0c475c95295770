#pragma once
#include "engine/core/Math.hpp"
#include <string>
#include <string_view>

// Marks within texts: [RRGGBB] and [RRGGBBAA] open a colour, [-] closes it, [AA] sets the alpha of all that follows
// ([00] hides it but keeps its place), [S] to [/S] is struck through. Anything else in brackets is text.
struct Markup {
    enum class eTag { None, Color, ColorEnd, Alpha, Strike, StrikeEnd };
    struct Tag {
        eTag kind = eTag::None;
        int length = 0;   // bytes
        Color color;      // of an alpha tag only a counts
    };
    static Tag Read(std::string_view text, size_t at);

    static size_t Skip(std::string_view text, size_t at);   // behind all marks that begin there
    static std::string Strip(std::string_view text);
};
