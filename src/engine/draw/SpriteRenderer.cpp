/*
 * Draws one atlas sprite or a whole texture as a quad in the world. LocalBox sizes it around the
 * pivot, WorldBounds carries that box through the object's matrix, and Draw narrows it to the
 * pixels that the atlas kept. A name that is not found gives an empty box and no quad, even when a
 * texture is set.
 */
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(SpriteRenderer, Renderer, atlas, texture, spriteName, color, flipX, flipY, pivot)

void SpriteRenderer::SetSprite(std::string_view name) { spriteName = name; }
void SpriteRenderer::SetTexture(const Ptr<Texture>& value) { texture = value; }

// 200 x 100 pixels with the pivot at 0.5, 0.5 give x -1, y -0.5, width 2, height 1. Flipping does
// not move this box.
Rect SpriteRenderer::LocalBox() const {
    const AtlasSprite* sprite = lookup.Find(atlas, spriteName);
    Vec2 size{0};
    if (sprite) {
        size = sprite->Size();
    } else if (texture && spriteName.empty()) {
        size = {texture->Width(), texture->Height()};
    }
    size /= SCREEN_UNITS_PER_WORLD_UNIT;
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Bounds SpriteRenderer::WorldBounds() const {
    const Rect box = LocalBox();
    return TransformBounds(transform->Matrix(), {{box.Center(), 0}, {box.width / 2, box.height / 2, 0}});
}

void SpriteRenderer::Draw(DrawList& list, const DrawOrder& order, const Camera&) {
    const AtlasSprite* sprite = lookup.Find(atlas, spriteName);
    if (!sprite && (!texture || !spriteName.empty())) return;
    Rect box = LocalBox();
    Rect uv{0, 0, 1, 1};
    if (sprite) {   // the drawn pixels lie within the picture's edges, or reach beyond them
        const Insets& padding = sprite->padding;
        uv = sprite->uv;
        // A flipped picture is mirrored with its empty margins, so the right one then lies on the
        // left.
        box = {box.x + (flipX ? padding.right : padding.left) / SCREEN_UNITS_PER_WORLD_UNIT,
               box.y + (flipY ? padding.top : padding.bottom) / SCREEN_UNITS_PER_WORLD_UNIT,
               sprite->drawn.x / SCREEN_UNITS_PER_WORLD_UNIT, sprite->drawn.y / SCREEN_UNITS_PER_WORLD_UNIT};
    }
    const float left = flipX ? uv.Right() : uv.x, right = flipX ? uv.x : uv.Right();
    // Row 0 of a texture is its top, so the upper corners take the smaller v unless flipped.
    const float high = flipY ? uv.Top() : uv.y, low = flipY ? uv.y : uv.Top();
    const uint32_t packed = PackColor(color);
    const Mat4& m = transform->Matrix();
    const auto corner = [&](float x, float y, Vec2 at) {
        return Vertex{Vec3(m * Vec4(x, y, 0, 1)), at, packed, {0, 0}};
    };
    const auto quad = list.AddSprites(order, Style(sprite ? &lookup.Picture() : texture.get()), 1);
    quad[0] = corner(box.x, box.y, {left, low});
    quad[1] = corner(box.x, box.Top(), {left, high});
    quad[2] = corner(box.Right(), box.Top(), {right, high});
    quad[3] = corner(box.Right(), box.y, {right, low});
}
