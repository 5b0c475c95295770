/*
 * Builds the quads for a picture from an atlas and steps through such pictures as an animation.
 * Look finds the atlas entry and remembers its atlas in `used`, which the texture, the geometry
 * and the animation's frame list rely on. Fill places the picture inside its padding, hands it to
 * the filler for its type, and mirrors the result last. The fillers cut Pieces, which keep box and
 * picture in step, and end in AddQuad.
 */
#include "engine/ui/Sprite.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eSpriteType, Simple, Sliced, Tiled, Filled)
KV_ENUM(eFillDirection, Horizontal, Vertical, Radial90, Radial180, Radial360)
KV_ENUM(eFlip, None, Horizontally, Vertically, Both)
KV_RECORD(Sprite, Widget, atlas, spriteName, type, fillDirection, fillAmount, invertFill, flip, gradientTop,
          gradientBottom)
KV_RECORD(SpriteAnimation, Component, prefix, framesPerSecond, loop, snap)

constexpr int MOST_TILES = 4000;

// A part of the box and what of the picture it shows, both from low to high; v grows upwards here.
struct Sprite::Piece {
    Vec2 low, high, uvLow, uvHigh;

    // Cuts box and picture by the same shares, so a part shows its own bit of the picture and is
    // not squeezed.
    Piece Part(Vec2 from, Vec2 to) const {   // shares of it
        return {low + (high - low) * from, low + (high - low) * to, uvLow + (uvHigh - uvLow) * from,
                uvLow + (uvHigh - uvLow) * to};
    }
};

void Sprite::SetSprite(std::string_view name) {
    if (spriteName == name) return;
    spriteName = name;
    // Makes Look search again, since another atlas may hold the new name.
    used = nullptr;
    MarkChanged();
}

bool Sprite::SetVariant(std::string_view ending) {
    Change(variant, std::string(ending));
    // Look falls back to the plain name, so its success alone does not prove that the variant
    // exists.
    return Look() && used->Find(spriteName + variant);
}

void Sprite::SetAtlas(const Ptr<Atlas>& value) {
    if (atlas == value) return;
    atlas = value;
    used = nullptr;
    MarkChanged();
}

void Sprite::SetFillAmount(float value) { Change(fillAmount, Clamp01(value)); }
void Sprite::SetFillDirection(eFillDirection value) { Change(fillDirection, value); }
void Sprite::SetType(eSpriteType value) { Change(type, value); }
void Sprite::SetGradient(Color top, Color bottom) {
    Change(gradientTop, top);
    Change(gradientBottom, bottom);
}

void Sprite::FindFaults(std::vector<std::string>& faults) const {
    if (!spriteName.empty() && !Look()) faults.push_back("no atlas has the sprite " + spriteName);
}

const AtlasSprite* Sprite::Look() const {
    if (spriteName.empty()) return nullptr;
    // The remembered atlas stays in use as long as it has the plain name; the variant plays no
    // part in choosing an atlas.
    if (!used || !used->Find(spriteName)) used = atlas ? atlas : Atlas::Holding(spriteName);
    if (!used) return nullptr;
    const AtlasSprite* twin = variant.empty() ? nullptr : used->Find(spriteName + variant);
    return twin ? twin : used->Find(spriteName);
}

const Texture* Sprite::UsedTexture() const { return Look() ? &used->Picture() : nullptr; }

void Sprite::MakePixelPerfect() {
    if (const AtlasSprite* sprite = Look())
        SetSize(RoundToInt(sprite->Size().x), RoundToInt(sprite->Size().y));
}

void Sprite::Fill(std::vector<Vertex>& out) {
    const AtlasSprite* sprite = Look();
    if (!sprite || width <= 0 || height <= 0) return;
    const Rect box = LocalBox();
    // A sliced sprite keeps its shadow and outline as they are; the others stretch them with the rest.
    const Vec2 stretch = type == eSpriteType::Sliced
                             ? Vec2(1)
                             : Vec2(box.width, box.height) / glm::max(sprite->Size(), Vec2(0.001f));
    // Padding counts in the picture's own size: in a box twice as wide as the picture, a left
    // padding of 3 takes 6.
    const Insets& p = sprite->padding;
    Piece whole{{box.x + p.left * stretch.x, box.y + p.bottom * stretch.y},
                {box.Right() - p.right * stretch.x, box.Top() - p.top * stretch.y},
                {sprite->uv.x, sprite->uv.Top()},
                {sprite->uv.Right(), sprite->uv.y}};
    if (type == eSpriteType::Sliced) {
        // FillSliced divides by the width, which would be 0 here.
        if (fillAmount <= 0) return;
        // Narrower, not cut off: a bar keeps its round end.
        whole.high.x = Lerp(whole.low.x, whole.high.x, std::min(fillAmount, 1.0f));
        FillSliced(out, whole, *sprite);
    } else if (type == eSpriteType::Tiled) {
        FillTiled(out, *sprite);
    } else if (type == eSpriteType::Simple || fillAmount >= 1) {
        AddQuad(out, whole);
    } else if (fillAmount > 0) {
        FillShare(out, whole);
    }

    if (flip == eFlip::None) return;
    // Mirroring about the centre is twice the centre minus the position: in a box from 0 to 10, 2
    // goes to 8. The uvs stay with their vertices, so the picture turns over.
    const Vec2 turn = box.Center() * 2.0f;
    for (Vertex& v : out) {
        if (flip != eFlip::Vertically) v.position.x = turn.x - v.position.x;
        if (flip != eFlip::Horizontally) v.position.y = turn.y - v.position.y;
    }
}

void Sprite::AddQuad(std::vector<Vertex>& out, const Piece& q) const {
    const Rect box = LocalBox();
    const auto colorAt = [&](float y) {
        const Color c = Lerp(gradientBottom, gradientTop, (y - box.y) / box.height) * color;
        // The product already holds the sprite's own alpha, so that is divided out before
        // FinalAlpha goes in, leaving just the gradient's share. The lower bound avoids dividing
        // by 0.
        return PackColor({c.r, c.g, c.b, c.a / std::max(color.a, 0.0001f) * FinalAlpha()});
    };
    const uint32_t low = colorAt(q.low.y), high = colorAt(q.high.y);
    // The order is bottom left, top left, top right, bottom right. FillRadial overwrites these
    // four by position and counts on them being the last in the list.
    out.push_back({{q.low, 0}, q.uvLow, low, {}});
    out.push_back({{q.low.x, q.high.y, 0}, {q.uvLow.x, q.uvHigh.y}, high, {}});
    out.push_back({{q.high, 0}, q.uvHigh, high, {}});
    out.push_back({{q.high.x, q.low.y, 0}, {q.uvHigh.x, q.uvLow.y}, low, {}});
}

void Sprite::FillSliced(std::vector<Vertex>& out, const Piece& whole, const AtlasSprite& sprite) const {
    const Vec2 size = whole.high - whole.low;
    // A box smaller than both borders together shows them smaller.
    const Vec2 borders{sprite.border.left + sprite.border.right, sprite.border.bottom + sprite.border.top};
    // Borders of 20 and 20 in a box 30 wide give 0.75, so each is drawn 15 wide and the middle
    // shrinks to nothing.
    const Vec2 fit = glm::min(Vec2(1), size / glm::max(borders, Vec2(0.001f)));
    const float x[] = {0, sprite.border.left * fit.x / size.x, 1 - sprite.border.right * fit.x / size.x, 1};
    const float y[] = {0, sprite.border.bottom * fit.y / size.y, 1 - sprite.border.top * fit.y / size.y, 1};
    // The cuts in the picture ignore `fit`: a shrunken border still shows the whole of its part of
    // the picture.
    const float u[] = {0, sprite.border.left / sprite.drawn.x, 1 - sprite.border.right / sprite.drawn.x, 1};
    const float v[] = {0, sprite.border.bottom / sprite.drawn.y, 1 - sprite.border.top / sprite.drawn.y, 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            // Drops columns and rows without extent, such as those of a missing border or a middle
            // that had to give way.
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            if (sprite.isHollow && row == 1 && column == 1) continue;
            // The place comes from the box's cuts and the uvs from the picture's; only the
            // corners, and edges across their border, keep their scale.
            Piece piece = whole.Part({x[column], y[row]}, {x[column + 1], y[row + 1]});
            const Piece shown = whole.Part({u[column], v[row]}, {u[column + 1], v[row + 1]});
            piece.uvLow = shown.uvLow;
            piece.uvHigh = shown.uvHigh;
            AddQuad(out, piece);
        }
    }
}

void Sprite::FillTiled(std::vector<Vertex>& out, const AtlasSprite& sprite) const {
    const Rect box = LocalBox();
    // At least 1 in both directions, so the loops below move on even for an empty picture.
    const Vec2 tile = glm::max(sprite.drawn, Vec2(1));
    // One allowance for all rows together, so a tiny tile in a huge box cannot flood the vertex
    // list.
    int left = MOST_TILES;
    for (float y = box.y; y < box.Top(); y += tile.y) {
        for (float x = box.x; x < box.Right() && left-- > 0; x += tile.x) {
            const Piece whole{
                {x, y}, Vec2(x, y) + tile, {sprite.uv.x, sprite.uv.Top()}, {sprite.uv.Right(), sprite.uv.y}};
            // The last tile of a row or column is cut: with 16 left for a tile of 64, a quarter of
            // it is drawn, with a quarter of its picture.
            AddQuad(out, whole.Part(Vec2(0),
                                    glm::min(Vec2(1), (Vec2(box.Right(), box.Top()) - Vec2(x, y)) / tile)));
        }
    }
}

void Sprite::FillShare(std::vector<Vertex>& out, const Piece& whole) const {
    if (fillDirection == eFillDirection::Horizontal)
        AddQuad(out,
                invertFill ? whole.Part({1 - fillAmount, 0}, {1, 1}) : whole.Part({0, 0}, {fillAmount, 1}));
    else if (fillDirection == eFillDirection::Vertical)
        AddQuad(out,
                invertFill ? whole.Part({0, 1 - fillAmount}, {1, 1}) : whole.Part({0, 0}, {1, fillAmount}));
    else
        FillRadial(out, whole);
}

// Clockwise around a point, as a clock's hand would wipe: triangles from there to the edges of the box.
void Sprite::FillRadial(std::vector<Vertex>& out, const Piece& whole) const {
    struct Sweep {
        Vec2 center;
        float start, angle;   // degrees
    };
    // Indexed by fill direction, so the order must follow the enum from Radial90 on. A quarter
    // turns about the bottom left corner from up to right, a half about the middle of the bottom
    // from left to right, and a full turn about the centre from the top.
    constexpr Sweep SWEEPS[] = {{{0, 0}, 90, 90}, {{0.5f, 0}, 180, 180}, {{0.5f, 0.5f}, 90, 360}};
    const auto [center, start, angle] = SWEEPS[int(fillDirection) - int(eFillDirection::Radial90)];

    // Where the ray from the centre in that direction leaves the box, in shares of it.
    const auto edge = [&](float degrees) {
        const Vec2 ray{std::cos(degrees * DEG_TO_RAD), std::sin(degrees * DEG_TO_RAD)};
        float length = INFINITY;
        // Takes the distance to the side that the ray heads for on each axis; the nearer one is
        // where it leaves. An axis that the ray hardly moves along is skipped, as the division
        // would blow up.
        for (int axis = 0; axis < 2; ++axis) {
            if (std::abs(ray[axis]) > 1e-5f)
                length = std::min(length, ((ray[axis] > 0 ? 1 : 0) - center[axis]) / ray[axis]);
        }
        return glm::clamp(center + ray * length, Vec2(0), Vec2(1));
    };
    std::vector<float> stops{0, fillAmount};   // shares of the sweep; every corner on the way is one
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
        // A corner at the centre has no direction.
        if (corner == center) continue;
        const float degrees = std::atan2(corner.y - center.y, corner.x - center.x) * RAD_TO_DEG;
        // For Radial90 the top right corner lies at 45 degrees, so (90 - 45) / 90 = 0.5 of the
        // sweep. Adding 720 keeps fmod's input positive. Corners outside the filled part are
        // dropped by the test below.
        const float turned = std::fmod(start - degrees + 720, 360.0f) / angle;
        const float share = invertFill ? 1 - turned : turned;
        if (share > 0 && share < fillAmount) stops.push_back(share);
    }
    std::sort(stops.begin(), stops.end());
    // When inverted, the shares run from the sweep's end back to its start.
    const auto at = [&](float share) { return edge(start - angle * (invertFill ? 1 - share : share)); };
    for (size_t i = 0; i + 1 < stops.size(); ++i) {
        AddQuad(out, whole);
        // The first and last points coincide, which folds the quad into a triangle between two
        // neighbouring stops. Without a stop at each corner, such a triangle would cut the corner
        // off.
        const Vec2 points[] = {center, at(stops[i]), at(stops[i + 1]), center};
        for (int corner = 0; corner < 4; ++corner) {
            Vertex& v = out[out.size() - 4 + size_t(corner)];
            const Piece p = whole.Part(Vec2(0), points[corner]);
            v.position = {p.high, 0};
            v.uv = p.uvHigh;
        }
    }
}

void SpriteAnimation::RebuildFrames() {
    frames.clear();
    const auto sprite = GetComponent<Sprite>();
    // Look is called for its effect too: it sets `used`, which is read next.
    if (!sprite || !sprite->Look()) return;
    const auto& sprites = sprite->used->Sprites();
    // Names with the same prefix lie side by side in the sorted map, so the walk ends at the first
    // that differs. Frames play in that order, which puts a name ending in 10 before one ending in
    // 2.
    for (auto i = sprites.lower_bound(prefix); i != sprites.end() && i->first.starts_with(prefix); ++i)
        frames.push_back(i->first);
    frame = 0;
}

void SpriteAnimation::SetFrame(int wanted) {
    if (wanted < 0 || wanted == frame || frames.empty()) return;
    frame = std::min(wanted, FrameCount() - 1);
    const auto sprite = GetComponent<Sprite>();
    if (!sprite) return;
    sprite->SetSprite(frames[size_t(frame)]);
    if (snap) sprite->MakePixelPerfect();
}

void SpriteAnimation::Update() {
    if (frames.size() < 2 || framesPerSecond <= 0) return;
    // Counts in frames, not seconds: at 30 a second, 0.05 s adds 1.5, which is one step now and
    // 0.5 kept for later.
    since += Clock::unscaledDt * float(framesPerSecond);
    if (since < 1) return;
    const int steps = int(since);
    since -= float(steps);
    const int next = frame + steps;
    // With 4 frames, two steps on from frame 3 give 5, which wraps to 1; without a loop SetFrame
    // holds the last frame and the animation switches off.
    SetFrame(loop ? next % FrameCount() : next);
    if (!loop && next >= FrameCount()) SetEnabled(false);
}
