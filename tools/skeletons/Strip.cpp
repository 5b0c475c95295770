/*
 * Draws moments of an animation side by side, pixel by pixel on the processor. DrawStrip() paints
 * the background, loads the pages, and for each moment poses one skeleton, builds its mesh and
 * hands the quads to DrawQuad() in the order of the batches. DrawQuad() finds the pixels that a
 * quad covers, asks Sample() for the colour of each and lays it over what is there, so later quads
 * cover earlier ones.
 */
#include "Strip.hpp"
#include "engine/anim/Skeleton.hpp"

constexpr float VIEW_WIDTH = 38, VIEW_HEIGHT = 30, GROUND = 4.5f;   // units of the skeleton
constexpr uint32_t BACKGROUND = 0xFF8CC76A, GROUND_COLOR = 0xFF7AB45A;

static uint32_t Sample(const Picture& texture, Vec2 at, uint32_t color) {
    // Pixel centres lie at halves, hence the 0.5. Ending 1.001 below the size leaves a right and a
    // lower neighbour to blend with.
    const float x = std::clamp(at.x * texture.width - 0.5f, 0.0f, texture.width - 1.001f),
                y = std::clamp(at.y * texture.height - 0.5f, 0.0f, texture.height - 1.001f);
    const int left = int(x), top = int(y);
    const float fx = x - left, fy = y - top;
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const auto channel = [&](int dx, int dy) {
            return float(
                texture.At(std::min(left + dx, texture.width - 1), std::min(top + dy, texture.height - 1)) >>
                    shift &
                255);
        };
        const float above = channel(0, 0) * (1 - fx) + channel(1, 0) * fx,
                    below = channel(0, 1) * (1 - fx) + channel(1, 1) * fx;
        const int byte = shift == 0 ? 16 : shift == 16 ? 0 : shift;   // a vertex has red in the lowest byte
        float tint = float(color >> byte & 255) / 255;
        // The vertex's alpha must dim the colours too, as they are kept multiplied by alpha; the
        // alpha channel gets it as its own tint.
        if (shift < 24) tint *= float(color >> 24) / 255;
        out |= uint32_t((above * (1 - fy) + below * fy) * tint + 0.5f) << shift;
    }
    return out;
}

// Half the pictures' detail is enough to judge a movement: one sample a pixel, from the smooth texture.
static void DrawQuad(Picture& target, const Picture& texture, const Vertex* v, Vec2 origin, float scale) {
    const auto toPixels = [&](Vec2 p) { return Vec2(origin.x + p.x * scale, origin.y - p.y * scale); };
    // Corner 2 is not read: a quad is taken for a parallelogram.
    const Vec2 corner = toPixels(v[0].position), up = toPixels(v[1].position) - corner,
               right = toPixels(v[3].position) - corner;
    const float area = right.x * up.y - right.y * up.x;
    if (std::abs(area) < 0.01f) return;
    const Vec2 far = corner + up + right, a = corner + up, b = corner + right;
    const int left = int(std::min({corner.x, a.x, b.x, far.x})),
              last = int(std::max({corner.x, a.x, b.x, far.x})) + 1;
    const int top = int(std::min({corner.y, a.y, b.y, far.y})),
              bottom = int(std::max({corner.y, a.y, b.y, far.y})) + 1;
    for (int y = std::max(top, 0); y <= std::min(bottom, target.height - 1); ++y) {
        for (int x = std::max(left, 0); x <= std::min(last, target.width - 1); ++x) {
            const Vec2 p = Vec2(x + 0.5f, y + 0.5f) - corner;
            // Solves p = s * right + t * up. The sign of the area cancels out, so mirrored quads
            // are filled as well.
            const float s = (p.x * up.y - p.y * up.x) / area, t = (right.x * p.y - right.y * p.x) / area;
            if (s < 0 || s > 1 || t < 0 || t > 1) continue;
            const Vec2 uv = v[0].uv + (v[3].uv - v[0].uv) * s + (v[1].uv - v[0].uv) * t;
            Picture pixel(1, 1);
            pixel.pixels[0] = Sample(texture, uv, v[0].color);
            DrawOver(target, pixel, x, y);
        }
    }
}

Picture DrawStrip(Ptr<SkeletonData> data, const std::string& resources, const std::string& animation,
                  const std::string& skin, int pictures, int height) {
    const float scale = height / VIEW_HEIGHT;
    const int width = int(VIEW_WIDTH * scale);
    Picture strip(width * pictures, height);
    // The ground reaches 7.2 units up, above the skeleton's origin at 4.5, so there is ground
    // behind it too: at a height of 170 it starts at row 130.
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < strip.width; ++x)
            strip.At(x, y) = y < height - GROUND * scale * 1.6f ? BACKGROUND : GROUND_COLOR;
    }
    std::vector<Picture> pages;
    // Batches name a page by its index, so the order of the data must be kept.
    for (const std::string& page : data->pages) pages.push_back(LoadPng(resources + "/" + page + ".png"));

    Skeleton skeleton(data);
    if (!skin.empty() && !skeleton.SetSkin(skin))
        throw std::runtime_error(data->name + " has no skin " + skin);
    const Animation* played = data->FindAnimation(animation);
    if (!played) throw std::runtime_error(data->name + " has no animation " + animation);
    std::vector<Vertex> vertices;
    std::vector<SkeletonBatch> batches;
    for (int i = 0; i < pictures; ++i) {
        // The end of the animation is left out, as in a loop it would repeat the first picture: 8
        // pictures of 1 second stand at 0, 0.125 and so on to 0.875.
        played->Apply(skeleton, played->duration * i / pictures);
        skeleton.UpdateWorld();
        skeleton.BuildMesh(vertices, batches);
        const Vec2 origin(width * (i + 0.44f), height - GROUND * scale);
        for (const SkeletonBatch& batch : batches) {
            for (uint32_t q = batch.firstQuad; q < batch.firstQuad + batch.quads; ++q) {
                DrawQuad(strip, pages[batch.page], &vertices[q * 4], origin, scale);
            }
        }
    }
    return strip;
}
