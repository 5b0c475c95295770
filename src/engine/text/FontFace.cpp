/*
 * Opens font files with FreeType and HarfBuzz, turns words into placed glyphs and draws single
 * glyphs as byte pictures. Load hands out one shared face for a file, index and weight. Shape
 * takes plain letters from a table of pair advances, which AdvanceBefore fills by running
 * ShapeFully on two letters, and gives other words whole to ShapeFully. Placing works in shares of
 * the font size, Draw in pixels. Both change the libraries' state of the face although they are
 * const, so calls on one face must not overlap.
 */
#include "engine/text/FontFace.hpp"
#include "engine/core/Log.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_MULTIPLE_MASTERS_H
#include FT_STROKER_H

// Real advances are shares of the font size, far above these two marks, so one float can hold
// either an advance or the state of its entry.
constexpr float UNKNOWN = -1000, COMPLEX = -2000;   // in the table of advances
constexpr char32_t WORD_END = ' ';

struct FontFace::Libraries {
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    hb_buffer_t* buffer = nullptr;
};

std::string FontFace::language = "en";

static FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// A face that failed is remembered as null too: the next request gets null at once, without
// reading the file or logging again. It still counts in the list, so the id, taken from the list's
// size, is not given out twice.
const FontFace* FontFace::Load(const std::string& file, int index, float weight) {
    struct Known {
        std::string name;
        std::unique_ptr<FontFace> face;
    };
    // Growing the list moves the owning pointers but not the faces, so pointers handed out stay
    // valid.
    static std::vector<Known>& known = *new std::vector<Known>;
    const std::string name = file + "#" + std::to_string(index) + "#" + std::to_string(weight);
    for (const Known& k : known) {
        if (k.name == name) return k.face.get();
    }
    auto face = std::unique_ptr<FontFace>(new FontFace(uint16_t(known.size())));
    if (!face->Open(file, index, weight)) {
        Log::Error("The font \"" + file + "\" cannot be read: its letters come from the next one");
        face.reset();
    }
    known.push_back({name, std::move(face)});
    return known.back().face.get();
}

FontFace::FontFace(uint16_t id) : id(id), libraries(std::make_unique<Libraries>()) {}

FontFace::~FontFace() {
    hb_buffer_destroy(libraries->buffer);
    hb_font_destroy(libraries->shaper);
    if (libraries->face) FT_Done_Face(libraries->face);
}

// The one axis that our variable fonts are asked for; the others keep their standard value.
static void SetWeight(FT_Face face, hb_font_t* shaper, float weight) {
    FT_MM_Var* axes = nullptr;
    if (weight <= 0 || FT_Get_MM_Var(face, &axes) != 0) return;
    std::vector<FT_Fixed> values;
    for (FT_UInt i = 0; i < axes->num_axis; ++i) {
        const bool isWeight = axes->axis[i].tag == FT_MAKE_TAG('w', 'g', 'h', 't');
        // FreeType wants a value for all axes in the font's order, as 16.16 fixed point: 700
        // becomes 700 * 65536 = 45875200.
        values.push_back(isWeight ? FT_Fixed(weight * 65536) : axes->axis[i].def);
    }
    FT_Set_Var_Design_Coordinates(face, FT_UInt(values.size()), values.data());
    FT_Done_MM_Var(Library(), axes);
    // HarfBuzz keeps its own variation; without it the advances would be those of the standard
    // weight.
    const hb_variation_t variation{HB_TAG('w', 'g', 'h', 't'), weight};
    hb_font_set_variations(shaper, &variation, 1);
}

bool FontFace::Open(const std::string& file, int index, float weight) {
    FT_Face& face = libraries->face;
    if (FT_New_Face(Library(), file.c_str(), index, &face) != 0) return false;
    if (!FT_IS_SCALABLE(face)) return false;
    hb_face_t* shapes = hb_ft_face_create_referenced(face);
    libraries->shaper = hb_font_create(shapes);
    hb_face_destroy(shapes);
    libraries->buffer = hb_buffer_create();
    SetWeight(face, libraries->shaper, weight);
    // 1900 units above the line in a face of 2000 per em give 0.95. FreeType counts a descender
    // below the line as negative, hence the sign in the next step.
    ascent = float(face->ascender) / face->units_per_EM;
    descent = float(-face->descender) / face->units_per_EM;
    for (size_t i = 0; i < PLAIN; ++i) plainGlyphs[i] = FT_Get_Char_Index(face, PLAIN_FIRST + FT_ULong(i));
    return true;
}

uint32_t FontFace::GlyphOf(char32_t c) const {
    if (c >= PLAIN_FIRST && c < PLAIN_END) return plainGlyphs[c - PLAIN_FIRST];
    return FT_Get_Char_Index(libraries->face, c);
}

void FontFace::ShapeFully(std::u32string_view word, std::vector<PlacedGlyph>& result) const {
    hb_buffer_t* buffer = libraries->buffer;
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(word.data()), int(word.size()), 0,
                        int(word.size()));
    hb_buffer_guess_segment_properties(buffer);
    // The guess takes the language of the process, so the texts' own must be set after it.
    hb_buffer_set_language(buffer, hb_language_from_string(language.c_str(), -1));
    hb_shape(libraries->shaper, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float scale = 1 / float(libraries->face->units_per_EM);
    for (unsigned i = 0; i < count; ++i) {
        // After shaping, codepoint holds a glyph number and cluster an index in the word: an "ffi"
        // drawn as one glyph in "office" has 1, and the c behind it 4.
        result.push_back({infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * scale,
                          float(places[i].x_offset) * scale, float(places[i].y_offset) * scale});
    }
}

float FontFace::AdvanceBefore(char32_t character, char32_t next) const {
    if (plainAdvances.empty()) plainAdvances.assign(PLAIN * PLAIN, UNKNOWN);
    // 'A' before 'V' is entry 33 * 95 + 54 = 3189; both characters must be plain, or the index
    // leaves the table.
    float& known = plainAdvances[(character - PLAIN_FIRST) * PLAIN + (next - PLAIN_FIRST)];
    if (known != UNKNOWN) return known;
    std::vector<PlacedGlyph> pair;
    const char32_t both[] = {character, next};
    ShapeFully({both, 2}, pair);
    const bool plain = pair.size() == 2 && pair[0].glyph == GlyphOf(character) &&
                       pair[1].glyph == GlyphOf(next) && pair[0].x == 0 && pair[0].y == 0 && pair[1].x == 0 &&
                       pair[1].y == 0;
    return known = plain ? pair[0].advance : COMPLEX;
}

void FontFace::Shape(std::u32string_view word, std::vector<PlacedGlyph>& result) const {
    const size_t start = result.size();
    for (size_t i = 0; i < word.size(); ++i) {
        const char32_t c = word[i], next = i + 1 < word.size() ? word[i + 1] : WORD_END;
        const bool plain = c >= PLAIN_FIRST && c < PLAIN_END && next >= PLAIN_FIRST && next < PLAIN_END;
        const float advance = plain ? AdvanceBefore(c, next) : COMPLEX;
        if (advance == COMPLEX) {   // ligatures, accents, other scripts
            // What the result held before this word stays. The whole word is shaped again, because
            // a ligature may reach over letters already added.
            result.resize(start);
            return ShapeFully(word, result);
        }
        result.push_back({GlyphOf(c), uint32_t(i), advance, 0, 0});
    }
}

static bool ToBitmap(FT_Glyph& glyph) {
    // On success the bitmap takes the place of the outline, which is destroyed; on failure the
    // glyph stays as it was. The caller frees it either way.
    return FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0;
}

// Keeps the stronger of both, `lower` pixels below the bitmap's own place.
static void Blend(const FT_Glyph glyph, int lower, GlyphShape& shape) {
    const auto from = FT_BitmapGlyph(glyph);
    for (int y = 0; y < int(from->bitmap.rows); ++y) {
        const uint8_t* source = from->bitmap.buffer + y * from->bitmap.pitch;
        // With shape.top 12 and a bitmap top of 10, the first row lands in row 2. The shape must
        // cover the bitmap even when moved down by lower.
        const int row = shape.top - from->top + y + lower;
        uint8_t* to = &shape.pixels[size_t(row * shape.width + from->left - shape.left)];
        for (unsigned x = 0; x < from->bitmap.width; ++x) to[x] = std::max(to[x], source[x]);
    }
}

GlyphShape FontFace::Draw(uint32_t glyph, const GlyphStyle& style) const {
    const FT_Face face = libraries->face;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(style.size));
    FT_Glyph letter = nullptr;
    // The stroker needs an outline, so embedded bitmaps are refused.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    if (FT_Get_Glyph(face->glyph, &letter) != 0) return {};

    FT_Glyph line = nullptr;   // along the letter's border; the letter itself fills its middle
    if (style.edge > 0 && FT_Glyph_Copy(letter, &line) == 0) {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        // In 26.6 fixed point an edge of 1.5 pixels is 96.
        FT_Stroker_Set(stroker, FT_Fixed(style.edge * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_Stroke(&line, stroker, true);
        FT_Stroker_Done(stroker);
    }

    GlyphShape shape;
    if (ToBitmap(letter) && (!line || ToBitmap(line))) {
        const auto widest = FT_BitmapGlyph(line ? line : letter);
        shape.width = int(widest->bitmap.width);
        // 20 rows with a drop of 3 need 23; a blank keeps height 0, whatever the drop.
        shape.height = shape.width > 0 ? int(widest->bitmap.rows) + style.drop : 0;
        shape.left = widest->left;
        shape.top = widest->top;
        shape.pixels.resize(size_t(shape.width * shape.height));
        for (int lower = 0; shape.width > 0 && lower <= style.drop; ++lower) {
            Blend(letter, lower, shape);
            if (line) Blend(line, lower, shape);
        }
    }
    FT_Done_Glyph(letter);
    if (line) FT_Done_Glyph(line);
    return shape;
}
