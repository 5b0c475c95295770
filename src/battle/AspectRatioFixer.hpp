#pragma once
#include "engine/scene/Component.hpp"

// Narrow screens see as much of the field from left to right as one of 16:9, wider ones see more.
class AspectRatioFixer : public Component {
public:
    static float FieldOfView(float aspect);   // degrees, from bottom to top
    void OnStarted() override { Update(); }
    void Update() override;
};
