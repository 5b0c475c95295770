#pragma once
#include "engine/core/Asset.hpp"
#include <optional>
#include <string>
#include <vector>

class FontFace;

// One file of a font. It lies where the game has its resources, or where the system keeps its fonts.
struct FontSource {
    std::string file;
    int index = 0;          // of a collection
    float weight = 0;       // of a variable font; 0 = as the file has it
    std::string language;   // the only one whose texts it writes, as "zh"; empty = all
};

// What a text is written with: each character comes from the first face that has it. A face is opened when it is first
// asked, so large ones for other scripts cost nothing until then.
//
// As a file: {"lineHeight":1, "faces":[{"file":"Fonts/Title.woff2"}, {"file":"truetype/noto/NotoSans-Bold.ttf"}]}
class Font : public Asset {
public:
    explicit Font(std::vector<FontSource> sources, float lineHeight = 1);

    const FontFace& FaceFor(char32_t character) const;   // the first one when none has it
    const FontFace& MainFace() const { return *Face(0); }
    const FontFace* Face(size_t place) const;   // none when its file is missing or damaged
    float lineHeight;                           // of the font size
    float sink = 0;   // likewise: so far below the place that the first face gives them the letters stand

private:
    std::vector<FontSource> sources;
    mutable std::vector<std::optional<const FontFace*>> faces;
};
