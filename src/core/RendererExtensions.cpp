#include "core/RendererExtensions.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/SpriteRenderer.hpp"

void SetAlpha(const Ref<SpriteRenderer>& renderer, float value) {
    if (renderer) renderer->color.a = value;
}

void SetKeyword(const std::vector<Ptr<Material>>& materials, std::string_view keyword, bool enable) {
    for (const auto& material : materials) material->SetKeyword(keyword, enable);
}
