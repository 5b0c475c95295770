#pragma once
#include "engine/core/Asset.hpp"
#include <vector>

class FontFace;

// What a text is written with: each character comes from the first face that has it.
//
// As a file: {"lineHeight":1, "faces":[{"file":"Fonts/Title.woff2"},
// {"file":"truetype/noto/NotoSans-Bold.ttf"}]}, where a face may name its `index` within a collection and its
// `weight`. Files are packaged resources, or lie where the system keeps its fonts.
class Font : public Asset {
public:
    explicit Font(std::vector<const FontFace*> faces, float lineHeight = 1);

    const FontFace& FaceFor(char32_t character) const;   // the first one when none has it
    const FontFace& MainFace() const { return *faces[0]; }
    float lineHeight;   // of the font size
    float sink = 0;     // likewise: so far below the place that the first face gives them the letters stand

private:
    std::vector<const FontFace*> faces;
};
