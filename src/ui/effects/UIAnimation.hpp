#pragma once
#include "engine/scene/Component.hpp"
#include <string>

// Shows one sprite after the other on this object, over and over.
class UIAnimation : public Component {
public:
    std::vector<std::string> frames;
    float frameTime = 0.1f;   // scaled seconds

    void Update() override;

private:
    size_t current = 0;
    float since = 0;
};
