#pragma once
#include "engine/scene/Component.hpp"
#include <functional>

// Holds a callback for a label's value and one for its slider, each until that has changed.
class ValueLabelReceiver : public Component {
public:
    void RegisterOnValueChange(std::function<void()> onValueChange, std::function<void()> onSliderChange);
    void ValueChanged() { onValueChange = nullptr; }
    void SliderChanged() { onSliderChange = nullptr; }

private:
    std::function<void()> onValueChange, onSliderChange;
};
