/*
 * Keeps drawn letters in one shared picture. Find packs glyph, face and style into a key; for a
 * new key FontFace::Draw draws the letter, FindRoom chooses its place, and the changed rows go to
 * the texture later, in BeforeUse. When no further shelf fits, BeginAnew empties picture, map and
 * shelves together and the generation rises, so places and references got from Find before that no
 * longer hold.
 */
#include "engine/text/GlyphAtlas.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/text/FontFace.hpp"

constexpr int WIDTH = 2048, HEIGHT = 4096;
constexpr int GAP = 2;            // keeps neighbours apart when a text is drawn smaller
constexpr float EDGE_STEPS = 4;   // per pixel
constexpr int WHITE_SIZE = 4;

// Its rows reach the graphics card when something is drawn, and only those that changed.
class GlyphPicture : public Texture {
public:
    GlyphPicture() : Texture(WIDTH, HEIGHT, eTextureFormat::Mask) {}

    uint8_t* At(int x, int y) {
        const size_t needed = size_t(y + 1) * WIDTH;
        // Growing may move the pixels, so a pointer from here holds only until the next call.
        if (pixels.size() < needed) pixels.resize(std::max(needed, pixels.size() * 2));
        return &pixels[size_t(y) * WIDTH + size_t(x)];
    }
    void Changed(int from, int to) {
        At(0, to - 1);
        // Equal ends mean that nothing waits; the old start, 0, must not count then.
        changedFrom = changedFrom == changedTo ? from : std::min(changedFrom, from);
        changedTo = std::max(changedTo, to);
    }
    void Clear() {
        std::fill(pixels.begin(), pixels.end(), uint8_t(0));
        Changed(0, std::max(1, int(pixels.size() / WIDTH)));
    }

private:
    void BeforeUse() const override {
        if (changedFrom == changedTo) return;
        WriteRows(changedFrom, changedTo - changedFrom, &pixels[size_t(changedFrom) * WIDTH]);
        changedFrom = changedTo = 0;
    }
    std::vector<uint8_t> pixels;
    mutable int changedFrom = 0, changedTo = 0;
};

// Rows of letters of about the same height.
struct Shelf {
    int y, height, usedWidth;
};

static GlyphPicture& ThePicture() {
    static GlyphPicture& picture = *new GlyphPicture;
    return picture;
}

static std::unordered_map<uint64_t, Glyph> glyphs;
static std::vector<Shelf> shelves;
static int usedHeight = 0, generation = 0;

static void BeginAnew() {
    glyphs.clear();
    ThePicture().Clear();
    shelves.assign(1, {0, WHITE_SIZE, WHITE_SIZE + GAP});
    usedHeight = WHITE_SIZE + GAP;
    for (int y = 0; y < WHITE_SIZE; ++y) std::fill_n(ThePicture().At(0, y), WHITE_SIZE, uint8_t(255));
    ThePicture().Changed(0, usedHeight);
}

static std::pair<int, int> FindRoom(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
        // A height of 20 takes shelves of 20 to 27 rows, so low letters do not waste high shelves.
        const bool fits =
            shelf.height >= height && shelf.height <= height * 5 / 4 + 2 && shelf.usedWidth + width <= WIDTH;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    if (!best) {
        if (usedHeight + height + GAP > HEIGHT) {
            ++generation;
            BeginAnew();
        }
        best = &shelves.emplace_back(Shelf{usedHeight, height, 0});
        usedHeight += height + GAP;
    }
    const int x = best->usedWidth;
    best->usedWidth += width + GAP;
    return {x, best->y};
}

const Glyph& GlyphAtlas::Find(const FontFace& face, uint32_t glyph, const GlyphStyle& style) {
    if (shelves.empty()) BeginAnew();
    const int edgeSteps = RoundToInt(style.edge * EDGE_STEPS);
    uint64_t key = glyph;
    for (const auto& [value, bits] :
         {std::pair{int(face.id), 10}, {style.size, 12}, {edgeSteps, 12}, {style.drop, 10}}) {
        // 44 bits lie below the glyph number, which leaves 20 for it. A value wider than its bits
        // would run into its neighbour: size and edge steps must stay below 4096, id and drop
        // below 1024.
        key = key << bits | uint64_t(value);
    }
    const auto found = glyphs.find(key);
    if (found != glyphs.end()) return found->second;

    // Drawn with the rounded edge, 1.25 for 1.3, so the picture does not depend on which edge was
    // asked for first.
    const GlyphShape shape = face.Draw(glyph, {style.size, float(edgeSteps) / EDGE_STEPS, style.drop});
    Glyph result;
    if (shape.width > 0 && shape.width <= WIDTH && shape.height <= HEIGHT / 4) {
        const auto [x, y] = FindRoom(shape.width, shape.height);
        for (int row = 0; row < shape.height; ++row) {
            std::copy_n(&shape.pixels[size_t(row * shape.width)], shape.width, ThePicture().At(x, y + row));
        }
        ThePicture().Changed(y, y + shape.height + GAP);
        result.uv = {float(x) / WIDTH, float(y) / HEIGHT, float(shape.width) / WIDTH,
                     float(shape.height) / HEIGHT};
        // A top of 12 and 15 rows put the lower edge at -3, below the line.
        result.corner = {shape.left, shape.top - shape.height};
        result.size = {shape.width, shape.height};
    }
    // Stored only now, as FindRoom may have emptied the map. Blank or oversized letters are stored
    // empty, so they are not drawn again.
    return glyphs[key] = result;
}

const Texture& GlyphAtlas::Picture() { return ThePicture(); }
Vec2 GlyphAtlas::WhitePoint() { return {float(WHITE_SIZE) / 2 / WIDTH, float(WHITE_SIZE) / 2 / HEIGHT}; }
int GlyphAtlas::Generation() { return generation; }
