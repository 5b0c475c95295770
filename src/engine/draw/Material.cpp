/*
 * Builds materials, either from .material files through the registered loader or directly from a
 * shader's name. Keywords are kept as bits of one number, which picks the shader's variant when
 * something is drawn.
 */
#include "engine/draw/Material.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Shader.hpp"
#include "engine/draw/Texture.hpp"

KV_RECORD(Material, Asset, name, texture, textureOffset, textureScale)

// As written in a file: {"shader": "Sprite", "keywords": ["_LIT"]}
struct MaterialFile {
    std::string shader = "Sprite";
    Ptr<Texture> texture;
    std::vector<std::string> keywords;
};
KV_RECORD(MaterialFile, void, shader, texture, keywords)

static Ptr<Material> Read(const Bytes& bytes, const std::string& path) {
    MaterialFile file;
    std::string problem;
    // Fields missing from the file keep their defaults, so a file without a shader gets the sprite
    // one.
    if (!Json::Read(AsText(bytes), file, &problem)) throw std::runtime_error(problem);
    auto material = Ptr<Material>::Make(file.shader);
    // Cuts at the last slash or colon but keeps the ending: "ui/Glow.material" becomes
    // "Glow.material".
    material->name = path.substr(path.find_last_of("/:") + 1);
    material->texture = file.texture;
    for (const std::string& keyword : file.keywords) material->SetKeyword(keyword, true);
    return material;
}
static const AssetLoader<Material> loader({".material"}, Read);

Material::Material(std::string_view wanted) : shader(Shader::Find(wanted)) {
    if (!shader) {
        Log::Error("No shader is called \"" + std::string(wanted) +
                   "\": the sprite shader draws in its place");
        shader = Shader::Find("Sprite");
    }
    // Taken from the shader really found, so a material that fell back to the sprite shader
    // doesn't ask for depth or backdrop.
    const std::string_view found = shader->name;
    usesDepth = found == "Mesh";
    readsBackdrop = found == "Backdrop";
}

const Ptr<Material>& Material::Standard() {
    // Left on the heap on purpose: it is never destroyed, so it outlasts every other static
    // object.
    static const auto& standard = *new Ptr<Material>(Ptr<Material>::Make());
    return standard;
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    const uint32_t bit = ShaderSwitch(keyword);
    // With keywords 5 and bit 4, on leaves 5 and off gives 1; repeating either changes nothing.
    keywords = on ? keywords | bit : keywords & ~bit;
}

bool Material::HasKeyword(std::string_view keyword) const { return keywords & ShaderSwitch(keyword); }
