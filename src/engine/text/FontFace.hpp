#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct GlyphStyle;

// A letter as it is drawn: one byte a pixel, the top row first.
struct GlyphShape {
    int width = 0, height = 0;
    int left = 0, top = 0;   // of the upper left corner, from the letter's origin on the line, y up
    std::vector<uint8_t> pixels;
};

// A letter in its word. Distances are shares of the font size.
struct PlacedGlyph {
    uint32_t glyph = 0;
    uint32_t character = 0;   // of the word that it came from, counted from 0
    float advance = 0, x = 0, y = 0;
};

// One font file, or one face and weight of it.
class FontFace {
public:
    // Kept until the program ends: fonts share their fall-backs. None when the file is missing or damaged.
    static const FontFace* Load(const std::string& file, int index, float weight);
    ~FontFace();

    uint32_t GlyphOf(char32_t character) const;   // 0 when the face lacks it
    void Shape(std::u32string_view word, std::vector<PlacedGlyph>& result) const;
    GlyphShape Draw(uint32_t glyph, const GlyphStyle& style) const;

    const uint16_t id;
    float ascent = 0, descent = 0;   // above and below the line, both positive

    static std::string language;   // of the texts, as "ja": some characters have a shape per language

private:
    struct Libraries;
    explicit FontFace(uint16_t id);
    bool Open(const std::string& file, int index, float weight);
    void ShapeFully(std::u32string_view word, std::vector<PlacedGlyph>& result) const;
    float AdvanceBefore(char32_t character, char32_t next) const;

    std::unique_ptr<Libraries> libraries;

    // How far plain letters advance before each other, found when first needed: most texts need nothing else.
    static constexpr char32_t PLAIN_FIRST = ' ', PLAIN_END = 127;
    static constexpr size_t PLAIN = PLAIN_END - PLAIN_FIRST;
    mutable std::array<uint32_t, PLAIN> plainGlyphs{};
    mutable std::vector<float> plainAdvances;
};
