#include "engine/text/Font.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "engine/text/FontFace.hpp"

constexpr const char* SYSTEM_FONTS = "/usr/share/fonts/";

KV_RECORD(Font, Asset)

struct FontFileFace {
    std::string file;
    int index = 0;      // of a collection
    float weight = 0;   // of a variable font; 0 = as the file has it
};
KV_RECORD(FontFileFace, void, file, index, weight)

struct FontFile {
    float lineHeight = 1, sink = 0;
    std::vector<FontFileFace> faces;
};
KV_RECORD(FontFile, void, lineHeight, sink, faces)

Font::Font(std::vector<const FontFace*> faces, float lineHeight)
    : lineHeight(lineHeight), faces(std::move(faces)) {}

static std::string Locate(const std::string& file) {
    const std::string packaged = Files::ResourceFolder() + "/" + file;
    return Files::Exists(packaged) ? packaged : SYSTEM_FONTS + file;
}

static Ptr<Font> Read(const Bytes& bytes, const std::string&) {
    FontFile file;
    std::string problem;
    if (!Json::Read(AsText(bytes), file, &problem)) throw std::runtime_error(problem);
    std::vector<const FontFace*> faces;
    for (const FontFileFace& face : file.faces) {
        if (const FontFace* loaded = FontFace::Load(Locate(face.file), face.index, face.weight))
            faces.push_back(loaded);
    }
    if (faces.empty()) return nullptr;
    const auto font = Ptr<Font>::Make(std::move(faces), file.lineHeight);
    font->sink = file.sink;
    return font;
}
static const AssetLoader<Font> loader({".font"}, Read);

const FontFace& Font::FaceFor(char32_t character) const {
    for (const FontFace* face : faces) {
        if (face->GlyphOf(character)) return *face;
    }
    return *faces[0];
}
