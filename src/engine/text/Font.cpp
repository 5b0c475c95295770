#include "engine/text/Font.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/text/FontFace.hpp"

constexpr const char* SYSTEM_FONTS = "/usr/share/fonts/";

struct FontFileFace {
    std::string file;
    int index = 0;      // of a collection
    float weight = 0;   // of a variable font; 0 = as the file has it
};
KV_RECORD(FontFileFace, void, file, index, weight)

struct FontFile {
    float lineHeight = 1;
    std::vector<FontFileFace> faces;
};
KV_RECORD(FontFile, void, lineHeight, faces)

Font::Font(std::vector<const FontFace*> faces, float lineHeight) : lineHeight(lineHeight), faces(std::move(faces)) {}

static std::string Locate(const std::string& file) {
    const std::string packaged = Files::ResourceFolder() + "/" + file;
    return Files::Exists(packaged) ? packaged : SYSTEM_FONTS + file;
}

static Ptr<Font> Read(std::string_view path) {
    const std::string file = Files::FindResource(path, {".font"});
    std::string problem = "it is missing";
    FontFile content;
    std::vector<const FontFace*> faces;
    if (!file.empty() && Json::Read(Files::ReadText(file), content, &problem)) {
        problem = "none of its files can be read";
        for (const FontFileFace& face : content.faces) {
            if (const FontFace* loaded = FontFace::Load(Locate(face.file), face.index, face.weight)) faces.push_back(loaded);
        }
    }
    if (!faces.empty()) return Ptr<Font>::Make(std::move(faces), content.lineHeight);
    Log::Error("No text can be written with \"" + std::string(path) + "\": " + problem);
    return nullptr;
}

Ptr<Font> Font::Load(std::string_view path) {
    static auto& known = *new std::map<std::string, Ptr<Font>, std::less<>>;
    const auto found = known.find(path);
    if (found != known.end()) return found->second;
    return known.emplace(path, Read(path)).first->second;
}

const FontFace& Font::FaceFor(char32_t character) const {
    for (const FontFace* face : faces) {
        if (face->GlyphOf(character)) return *face;
    }
    return *faces[0];
}
