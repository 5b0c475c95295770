#pragma once
#include "engine/core/Math.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Slider;
class Sprite;

// A value from 0 to 1 with its name, shown as a percentage.
class CmpSlider : public KivCmp {
public:
    static Ref<CmpSlider> Spawn(const Ref<Transform>& parent);
    void SetContent(const std::string& text, float value, std::function<void(float value)> onChange,
                    Color bgColor = Color::WHITE, int depthOffset = 0);

    Ref<Slider> Slider_Slider;
    Ref<Label> SliderLabel_Label, SliderValue_Label;
    Ref<Sprite> Backing_Sprite;

private:
    void ShowValue();
};
