/*
 * Lays out the children that Entries returns line by line or column by column, with the pivot
 * point of the whole at this object's origin.
 */
#include "engine/ui/Grid.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eGridArrangement, Horizontal, Vertical)
KV_RECORD(Grid, Component, arrangement, cellWidth, cellHeight, maxPerLine, pivot, hideInactive)

std::vector<Ref<Transform>> Grid::Entries() const {
    std::vector<Ref<Transform>> entries;
    for (Transform* child : transform->Children())
        if (!hideInactive || child->object->IsActive()) entries.push_back(child);
    return entries;
}

void Grid::Reposition() {
    const auto entries = Entries();
    const int count = int(entries.size()), perLine = maxPerLine > 0 ? maxPerLine : std::max(count, 1);
    // Steps between cells, not cells: 7 entries with 3 per line give 2 and 2, so cells of 200 span
    // 400 by 400. No entries give 0.
    const int inLine = std::max(std::min(count, perLine) - 1, 0), lines = std::max((count - 1) / perLine, 0);
    const bool horizontal = arrangement == eGridArrangement::Horizontal;
    const Vec2 extent{float(horizontal ? inLine : lines) * cellWidth,
                      float(horizontal ? lines : inLine) * cellHeight};
    // With a pivot of 0.5, 0.5 and an extent of 400 by 400 the first cell lies at -200, 200, and
    // further rows go down from there.
    const Vec2 shift{-pivot.x * extent.x, (1 - pivot.y) * extent.y};
    for (int i = 0; i < count; ++i) {
        const int column = horizontal ? i % perLine : i / perLine,
                  row = horizontal ? i / perLine : i % perLine;
        const float z = entries[size_t(i)]->LocalPosition().z;
        entries[size_t(i)]->SetLocalPosition(
            {float(column) * cellWidth + shift.x, float(-row) * cellHeight + shift.y, z});
    }
}
