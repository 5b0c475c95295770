#pragma once
#include "engine/scene/Component.hpp"

// Keeps the widget on this object as large as the screen at least, in its own proportions: for backgrounds.
class UICover : public Component {
public:
    void Place();
    void OnEnabled() override { Place(); }
    void Update() override;

private:
    Vec2 sizeSeen{0};
};
