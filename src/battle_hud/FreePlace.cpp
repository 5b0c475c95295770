#include "battle_hud/FreePlace.hpp"
#include <algorithm>

constexpr float TOUCHING = 0.01f;   // boxes that share no more than this lie side by side

static bool Overlap(const Rect& a, const Rect& b) {
    return std::min(a.Right(), b.Right()) - std::max(a.x, b.x) > TOUCHING &&
           std::min(a.Top(), b.Top()) - std::max(a.y, b.y) > TOUCHING;
}

// The nearest free place touches something that is taken: at a side, above or below, or both.
std::optional<Vec2> WayToFreePlace(const Rect& box, std::span<const Rect> taken, float farthest) {
    const auto isFree = [&](Vec2 way) {
        const Rect moved{box.x + way.x, box.y + way.y, box.width, box.height};
        return std::ranges::none_of(taken, [&](const Rect& other) { return Overlap(moved, other); });
    };
    if (isFree(Vec2(0))) return Vec2(0);

    std::optional<Vec2> best;
    float shortest = farthest;
    const auto consider = [&](Vec2 way) {
        if (glm::length(way) >= shortest || !isFree(way)) return;
        shortest = glm::length(way);
        best = way;
    };
    const auto considerColumn = [&](float x) {
        if (std::fabs(x) >= shortest) return;
        consider({x, 0});
        for (const Rect& other : taken) {
            consider({x, other.Top() - box.y});
            consider({x, other.y - box.Top()});
        }
    };
    considerColumn(0);
    for (const Rect& beside : taken) {
        considerColumn(beside.x - box.Right());
        considerColumn(beside.Right() - box.x);
    }
    return best;
}
