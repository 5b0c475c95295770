/*
 * Helpers that tint sprites and materials, measure atlas sprites, and move pixels between a
 * picture in memory and lists of Color. Sprite rectangles are shares of their picture; GetColors
 * turns them into whole pixels and reads them row by row through GetRowColors. CheckedRow comes
 * before a pixel's address is taken, in reading as in writing, so a row outside the picture throws
 * before its memory is touched.
 */
#include "core/RendererExtensions.hpp"
#include "core/ColorExtensions.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/SpriteRenderer.hpp"

constexpr float PIXEL_ERROR = 0.001f;   // whole pixels come back a little short from shares of the picture

static int CheckedRow(const Image& picture, int row) {
    if (row < 0 || row >= picture.height)
        throw std::out_of_range("The picture has no row " + std::to_string(row));
    return row;
}

void SetAlpha(const Ref<SpriteRenderer>& renderer, float value) {
    if (renderer) renderer->color.a = value;
}

void SetKeyword(const std::vector<Ptr<Material>>& materials, std::string_view keyword, bool enable) {
    for (const auto& material : materials) material->SetKeyword(keyword, enable);
}

void SetBrightness(const Ref<SpriteRenderer>& renderer, Color color, float value) {
    if (renderer) renderer->color = Mult(color, value);
}

// Red, green and blue stay as they are; a material without the property gets white.
void SetAlpha(const Ptr<Material>& material, float value) {
    static const int COLOR = PropertyId("_Color");
    const Vec4* color = material->properties.Find(COLOR);
    material->properties.Set(COLOR, Vec4(color ? Vec3(*color) : Vec3(1), value));
}

bool IsVisible(const Ref<Renderer>& renderer, const Ref<Camera>&) { return renderer->IsVisible(); }

Vec4 GetUVVec4(const AtlasSprite& sprite) {
    return {sprite.uv.width, sprite.uv.height, sprite.uv.x, sprite.uv.y};
}
float GetWidth(const AtlasSprite& sprite) { return sprite.Size().x / SCREEN_UNITS_PER_WORLD_UNIT; }
float GetHeight(const AtlasSprite& sprite) { return sprite.Size().y / SCREEN_UNITS_PER_WORLD_UNIT; }

std::vector<Color> GetColors(const AtlasSprite& sprite, const Image& picture) {
    const Vec2 size(picture.width, picture.height);
    // The conversion to int cuts off fractions: 2.9999 pixels would become 2, but with PIXEL_ERROR
    // added they become 3.
    const glm::ivec2 from(Vec2(sprite.uv.x, sprite.uv.y) * size + PIXEL_ERROR),
        count(Vec2(sprite.uv.width, sprite.uv.height) * size + PIXEL_ERROR);
    std::vector<Color> colors;
    for (int y = from.y; y < from.y + count.y; ++y) {
        const std::vector<Color> row = GetRowColors(picture, y);
        // at() throws for a column beyond the row; a negative x turns into a huge index and throws
        // as well.
        for (int x = from.x; x < from.x + count.x; ++x) colors.push_back(row.at(size_t(x)));
    }
    return colors;
}

std::vector<Color> GetRowColors(const Image& picture, int row) {
    std::vector<Color> colors;
    for (const uint8_t* p = picture.At(0, CheckedRow(picture, row)); int(colors.size()) < picture.width;
         p += 4)
        colors.push_back({p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f});
    return colors;
}

// With 3 colors for a row of 5 pixels the last 2 keep their old values; surplus colors are
// dropped.
void SetRowColors(Image& picture, int row, std::span<const Color> colors) {
    for (int x = 0; x < std::min(picture.width, int(colors.size())); ++x) {
        const uint32_t packed = PackColor(colors[size_t(x)]);
        std::memcpy(picture.At(x, CheckedRow(picture, row)), &packed, 4);
    }
}
