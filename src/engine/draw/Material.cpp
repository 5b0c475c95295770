#include "engine/draw/Material.hpp"
#include "engine/core/Log.hpp"
#include "engine/draw/Shader.hpp"

Material::Material(std::string_view wanted) : shader(Shader::Find(wanted)) {
    if (!shader) {
        Log::Error("No shader is called \"" + std::string(wanted) +
                   "\": the sprite shader draws in its place");
        shader = Shader::Find("Sprite");
    }
    const std::string_view found = shader->name;
    usesDepth = found == "Mesh";
    readsBackdrop = found == "Backdrop";
}

const Ptr<Material>& Material::Standard() {
    static const auto& standard = *new Ptr<Material>(Ptr<Material>::Make());
    return standard;
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    const uint32_t bit = ShaderSwitch(keyword);
    keywords = on ? keywords | bit : keywords & ~bit;
}

bool Material::HasKeyword(std::string_view keyword) const { return keywords & ShaderSwitch(keyword); }
