/*
 * Reads fonts from JSON and finds a face for each character. Faces are opened through Face, which
 * keeps the result, so FaceFor only opens as many as it needs to find a glyph.
 */
#include "engine/text/Font.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "engine/text/FontFace.hpp"

constexpr const char* SYSTEM_FONTS = "/usr/share/fonts/";

KV_RECORD(Font, Asset)

KV_RECORD(FontSource, void, file, index, weight, language)

struct FontFile {
    float lineHeight = 1, sink = 0;
    std::vector<FontSource> faces;
};
KV_RECORD(FontFile, void, lineHeight, sink, faces)

Font::Font(std::vector<FontSource> sources, float lineHeight)
    : lineHeight(lineHeight), sources(std::move(sources)), faces(this->sources.size()) {}

static Ptr<Font> Read(const Bytes& bytes, const std::string&) {
    FontFile file;
    std::string problem;
    if (!Json::Read(AsText(bytes), file, &problem)) throw std::runtime_error(problem);
    if (file.faces.empty()) return nullptr;
    const auto font = Ptr<Font>::Make(std::move(file.faces), file.lineHeight);
    font->sink = file.sink;
    // Opens the first face at once and refuses the font without it, because MainFace dereferences
    // it unasked.
    return font->Face(0) ? font : nullptr;
}
static const AssetLoader<Font> loader({".font"}, Read);

const FontFace* Font::Face(size_t place) const {
    // The outer optional tells whether opening was tried; a null inside means it failed and is not
    // tried again. `place` must be below the number of sources.
    std::optional<const FontFace*>& face = faces[place];
    if (face) return *face;
    const FontSource& source = sources[place];
    const std::string packaged = Files::ResourceFolder() + "/" + source.file;
    // A packaged file goes before one of the system.
    face = FontFace::Load(Files::Exists(packaged) ? packaged : SYSTEM_FONTS + source.file, source.index,
                          source.weight);
    return *face;
}

const FontFace& Font::FaceFor(char32_t character) const {
    for (size_t i = 0; i < sources.size(); ++i) {
        const std::string& language = sources[i].language;
        // A face for "zh" is passed over, unopened, while another language is set.
        if (!language.empty() && language != FontFace::language) continue;
        if (const FontFace* face = Face(i); face && face->GlyphOf(character)) return *face;
    }
    return MainFace();
}
