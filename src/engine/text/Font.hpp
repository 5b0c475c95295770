#pragma once
#include "engine/core/Ptr.hpp"
#include <string_view>
#include <vector>

class FontFace;

// What a text is written with: each character comes from the first face that has it.
class Font {
public:
    explicit Font(std::vector<const FontFace*> faces, float lineHeight = 1);

    // A packaged font, read once: {"lineHeight":1,"faces":[{"file":"Fonts/Title.woff2","index":0,"weight":700}]}.
    // Files are looked for in the resources, then where the system keeps its fonts. None when there is none.
    static Ptr<Font> Load(std::string_view path);

    const FontFace& FaceFor(char32_t character) const;   // the first one when none has it
    const FontFace& MainFace() const { return *faces[0]; }
    float lineHeight;   // of the font size

private:
    std::vector<const FontFace*> faces;
};
