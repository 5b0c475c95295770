/*
 * Emits one quad over the widget's local box, showing the part of the texture that uvRect selects;
 * with a material and no texture the quad is still drawn.
 */
#include "engine/ui/TextureWidget.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"

KV_RECORD(TextureWidget, Widget, texture, uvRect)

void TextureWidget::SetTexture(const Ptr<Texture>& value) { Change(texture, value); }
void TextureWidget::SetUvRect(Rect value) { Change(uvRect, value); }

void TextureWidget::Fill(std::vector<Vertex>& out) {
    if (!texture && !material) return;
    if (texture) texture->KeepSizesTogether();
    const Rect box = LocalBox();
    const uint32_t packed = PackedColor();
    // Flipped, as uvRect counts from the bottom: y 0.25 and height 0.5 give low 0.75 and high
    // 0.25.
    const float low = 1 - uvRect.y, high = 1 - uvRect.Top();
    out.push_back({{box.x, box.y, 0}, {uvRect.x, low}, packed, {}});
    out.push_back({{box.x, box.Top(), 0}, {uvRect.x, high}, packed, {}});
    out.push_back({{box.Right(), box.Top(), 0}, {uvRect.Right(), high}, packed, {}});
    out.push_back({{box.Right(), box.y, 0}, {uvRect.Right(), low}, packed, {}});
}
