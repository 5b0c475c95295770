#pragma once
#include "engine/scene/Component.hpp"

enum class eGridArrangement { Horizontal, Vertical };   // fills lines, or columns

// Places its active children in cells, in their order, when it starts and when told to. While it is disabled, or
// until it is told again, they may be moved by hand.
class Grid : public Component {
public:
    eGridArrangement arrangement = eGridArrangement::Horizontal;
    float cellWidth = 200, cellHeight = 200;
    int maxPerLine = 0;         // 0: everything in one line
    Vec2 pivot{0, 1};           // which point of the whole lies at this object; 0, 1 is the top left
    bool hideInactive = true;   // inactive children take no cell

    void Reposition();
    std::vector<Ref<Transform>> Entries() const;   // that have a cell

    void OnStarted() override { Reposition(); }
};
