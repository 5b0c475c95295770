#pragma once
#include "engine/scene/Component.hpp"

// Keeps its object at a corner, an edge or the middle of the screen: -1 left and bottom, 0 middle, 1 right and top.
class UICorner : public Component {
public:
    int x = 0, y = 0;

    void Place();
    void OnEnabled() override { Place(); }
    void Update() override;

private:
    Vec2 sizeSeen{0};
};
