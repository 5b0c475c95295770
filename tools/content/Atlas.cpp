/*
 * Packs pictures into one sheet and writes it as a PNG, together with a JSON list of where each
 * name lies. WriteAtlas enlarges the size of every picture by the room around it and hands the
 * sizes to Pack, which tries sheets of growing width and keeps the cheapest result. FreeSpace does
 * the placing within one try. The places come back in the order of the sizes, so that index i
 * means the same sprite throughout.
 */
#include "Atlas.hpp"
#include <algorithm>
#include <fstream>
#include <numeric>
#include <stdexcept>

// A sprite that is drawn at a quarter of its size is read from a copy of the atlas in which CELL x CELL pixels are one.
// Sprites lie on that grid with room around them, so that none of these pixels mixes two of them.
constexpr int CELL = 4;
constexpr int BEFORE = CELL, AFTER = CELL + 1;   // what smooth reading reaches beyond a sprite's edges

namespace {

struct Box {
    int x, y, width, height;
    bool Holds(const Box& b) const {
        return b.x >= x && b.y >= y && b.x + b.width <= x + width && b.y + b.height <= y + height;
    }
};

// Keeps every largest free rectangle; they may overlap.
class FreeSpace {
public:
    FreeSpace(int width, int height) : free{{0, 0, width, height}} {}

    // As high up as possible, then as far left. False when there is no room.
    bool Place(int width, int height, PackedPlace& place) {
        // `best` points into `free`, which Take replaces, so the place is copied out before that
        // call.
        const Box* best = nullptr;
        for (const Box& f : free)
            if (f.width >= width && f.height >= height &&
                (!best || std::pair(f.y + height, f.x) < std::pair(best->y + height, best->x)))
                best = &f;
        if (!best) return false;
        place = {best->x, best->y};
        Take({best->x, best->y, width, height});
        return true;
    }

private:
    // A free rectangle that is hit gives way to up to four strips beside the used box, each as
    // long as the rectangle allows. 20 x 20 taken from the corner of 128 x 4096 leaves 108 x 4096
    // on the right and 128 x 4076 below; these two overlap.
    void Take(const Box& used) {
        std::vector<Box> next;
        for (const Box& f : free) {
            const int right = f.x + f.width, bottom = f.y + f.height;
            const int usedRight = used.x + used.width, usedBottom = used.y + used.height;
            // Boxes that merely touch do not overlap, hence the equal signs.
            if (used.x >= right || usedRight <= f.x || used.y >= bottom || usedBottom <= f.y) {
                next.push_back(f);
                continue;
            }
            if (used.x > f.x) next.push_back({f.x, f.y, used.x - f.x, f.height});
            if (usedRight < right) next.push_back({usedRight, f.y, right - usedRight, f.height});
            if (used.y > f.y) next.push_back({f.x, f.y, f.width, used.y - f.y});
            if (usedBottom < bottom) next.push_back({f.x, usedBottom, f.width, bottom - usedBottom});
        }
        free.clear();
        for (size_t i = 0; i < next.size(); ++i) {
            bool inside = false;
            // A strip inside another one adds no place and would only make the list grow. Of two
            // equal strips the earlier stays; without the test of k < i both would remain.
            for (size_t k = 0; k < next.size() && !inside; ++k)
                inside = k != i && next[k].Holds(next[i]) && (k < i || !next[i].Holds(next[k]));
            if (!inside) free.push_back(next[i]);
        }
    }

    std::vector<Box> free;
};

std::string Json(const char* key, const Insets& i) {
    // Without insets the key is left out. Otherwise the text starts with a comma, as it follows
    // other values, and the order is left, bottom, right, top.
    if (i == Insets{}) return "";
    return std::string(", \"") + key + "\": [" + std::to_string(i.left) + ", " + std::to_string(i.bottom) +
           ", " + std::to_string(i.right) + ", " + std::to_string(i.top) + "]";
}

// A frame: the game leaves its middle out, however far that is stretched.
bool IsHollow(const AtlasSprite& s) {
    for (int y = s.border.top; y < s.picture.height - s.border.bottom; ++y)
        for (int x = s.border.left; x < s.picture.width - s.border.right; ++x)
            if (s.picture.At(x, y) != 0) return false;
    // Borders that meet leave no middle, and the loops above then find nothing. Such a picture is
    // not hollow: with 10 and 10 of a width of 20 the test 20 < 20 fails.
    return s.border.left + s.border.right < s.picture.width &&
           s.border.top + s.border.bottom < s.picture.height;
}

// Rounded up to whole cells: a size of 10 takes 4 + 10 + 5 = 19, so 20. As all boxes are multiples
// of CELL and the first free corner is 0, 0, every place falls on the grid.
int WithRoom(int size) { return (BEFORE + size + AFTER + CELL - 1) / CELL * CELL; }

// The outermost pixels go on into the room around: a plain sprite that is stretched over the screen keeps sharp edges.
void CopyWithEdges(Picture& sheet, const Picture& source, PackedPlace place) {
    for (int row = 0; row < WithRoom(source.height); ++row)
        for (int column = 0; column < WithRoom(source.width); ++column)
            sheet.At(place.x + column, place.y + row) =
                source.At(std::clamp(column - BEFORE, 0, source.width - 1),
                          std::clamp(row - BEFORE, 0, source.height - 1));
}

}   // namespace

std::vector<PackedPlace> Pack(const std::vector<std::pair<int, int>>& sizes, int& width, int& height) {
    std::vector<size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    // Tall boxes go first, so that low ones can fill the gaps beside them. The stable sort keeps
    // boxes of equal height in the order they came in.
    std::ranges::stable_sort(order, [&](size_t a, size_t b) { return sizes[a].second > sizes[b].second; });
    std::vector<PackedPlace> places(sizes.size()), best;
    for (int tryWidth = 128; tryWidth <= MAX_ATLAS; tryWidth += 128) {
        FreeSpace space(tryWidth, MAX_ATLAS);
        int right = 0, bottom = 0;
        // A width that is too narrow leaves `places` half filled; `best` is separate and keeps the
        // last good result.
        if (!std::ranges::all_of(order, [&](size_t i) {
                const auto [w, h] = sizes[i];
                if (!space.Place(w, h, places[i])) return false;
                right = std::max(right, places[i].x + w);
                bottom = std::max(bottom, places[i].y + h);
                return true;
            }))
            continue;
        right = (right + 3) / 4 * 4;
        bottom = (bottom + 3) / 4 * 4;
        // Rather square.
        const auto cost = [](int w, int h) { return size_t(w) * h + size_t(std::max(w, h)) * 64; };
        // `width` and `height` may be unset until the first success, so best.empty() is asked
        // first. 256 x 256 costs 65536 + 16384, 128 x 512 costs 65536 + 32768: the square wins at
        // equal area.
        if (best.empty() || cost(right, bottom) < cost(width, height)) {
            best = places;
            width = right;
            height = bottom;
        }
    }
    if (best.empty() && !sizes.empty()) throw std::runtime_error("too many sprites for one atlas");
    return best;
}

void WriteAtlas(const std::string& path, float scale, const std::vector<AtlasSprite>& sprites) {
    std::vector<std::pair<int, int>> sizes;
    for (const AtlasSprite& s : sprites)
        sizes.emplace_back(WithRoom(s.picture.width), WithRoom(s.picture.height));
    int width, height;
    const std::vector<PackedPlace> places = Pack(sizes, width, height);

    Picture sheet(width, height);
    std::vector<std::string> lines;
    for (size_t i = 0; i < sprites.size(); ++i) {
        const AtlasSprite& s = sprites[i];
        // The place is the corner of the room; the list names the picture itself, which starts
        // BEFORE pixels further in on both axes.
        const int x = places[i].x + BEFORE, y = places[i].y + BEFORE;
        CopyWithEdges(sheet, s.picture, places[i]);
        const std::string value = "{\"x\": " + std::to_string(x) + ", \"y\": " + std::to_string(y) +
                                  ", \"w\": " + std::to_string(s.picture.width) +
                                  ", \"h\": " + std::to_string(s.picture.height) + Json("border", s.border) +
                                  Json("padding", s.padding) + (IsHollow(s) ? ", \"hollow\": true}" : "}");
        for (const std::string& name : s.names) lines.push_back("\"" + name + "\": " + value);
    }
    // Every line begins with its name, so this orders the list by name, whatever order the sprites
    // came in.
    std::ranges::sort(lines);
    SavePng(sheet, path + ".png");
    std::ofstream file(path + ".atlas");
    file << "{\"width\": " << width << ", \"height\": " << height << ", \"scale\": " << scale
         << ", \"sprites\": {\n";
    for (size_t i = 0; i < lines.size(); ++i) file << lines[i] << (i + 1 < lines.size() ? ",\n" : "\n");
    file << "}}\n";
    // A file that could not be opened is noticed here as well, since the stream stays in its
    // failed state.
    if (!file.flush()) throw std::runtime_error("cannot write " + path + ".atlas");
}
