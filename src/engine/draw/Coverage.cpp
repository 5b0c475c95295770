/*
 * Finds the parts of a picture that are not fully clear. The constructor keeps one flag for each
 * pixel, set where alpha is not 0. Pieces lays a grid over the part asked for, merges its seen
 * cells into rectangles and remembers them for the next call.
 */
#include "engine/draw/Coverage.hpp"
#include "engine/draw/Image.hpp"

constexpr int CELLS = 16;   // along each side of a sprite
constexpr float CELL = 1.0f / CELLS;
constexpr float REACH = 0.5f;   // pixels, of smooth reading

Coverage::Coverage(const Image& small)
    : width(small.width), height(small.height), seen(small.pixels.size() / 4) {
    for (size_t i = 0; i < seen.size(); ++i) seen[i] = small.pixels[i * 4 + 3] != 0;
}

std::span<const Rect> Coverage::Pieces(Vec2 from, Vec2 to) {
    // Entries of a map stay where they are, so spans handed out earlier outlast later additions.
    const auto [entry, isNew] = known.try_emplace({from.x, from.y, to.x, to.y});
    std::vector<Rect>& pieces = entry->second;
    if (!isNew) return pieces;

    const auto isSeen = [&](int column, int row) {
        const Vec2 cell(column, row);
        return column < CELLS &&
               ShowsAnything(from + (to - from) * cell * CELL, from + (to - from) * (cell + 1.0f) * CELL);
    };
    for (int row = 0; row < CELLS; ++row) {
        for (int column = 0; column < CELLS; ++column) {
            // The run ends at a clear cell or past the edge, so the outer loop may step over that
            // column.
            const int first = column;
            while (isSeen(column, row)) ++column;
            if (column == first) continue;
            const Rect run{float(first) * CELL, float(row) * CELL, float(column - first) * CELL, CELL};
            // Comparing floats exactly works here, as sixteenths are exact: columns 2 to 4 always
            // give x 0.125 and width 0.1875.
            const auto below = std::ranges::find_if(pieces, [&](const Rect& piece) {
                return piece.x == run.x && piece.width == run.width && piece.Top() == run.y;
            });
            if (below != pieces.end())
                below->height += CELL;
            else
                pieces.push_back(run);
        }
    }
    return pieces;
}

bool Coverage::ShowsAnything(Vec2 from, Vec2 to) const {
    const Vec2 size(width, height);
    // Mirrored sprites pass `from` and `to` swapped, hence min and max.
    const Vec2 low = glm::max(glm::min(from, to) * size - REACH, Vec2(0)),
               high = glm::min(glm::max(from, to) * size + REACH, size - 1.0f);
    for (int y = int(low.y); y <= int(high.y); ++y)
        for (int x = int(low.x); x <= int(high.x); ++x)
            if (seen[size_t(y * width + x)]) return true;
    return false;
}
