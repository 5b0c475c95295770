/*
 * Joins an engine slider to a name, a percentage and a coloured backing. SetContent puts the first
 * value in place and installs the handler, which from then on passes changes to the owner and
 * rewrites the percentage.
 */
#include "ui/widgets/CmpSlider.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(CmpSlider, KivCmp, Slider_Slider, SliderLabel_Label, SliderValue_Label, Backing_Sprite)

Ref<CmpSlider> CmpSlider::Spawn(const Ref<Transform>& parent) {
    const auto slider = ObjFromPrefab<CmpSlider>(parent);
    if (slider) Reset(slider->transform);
    return slider;
}

void CmpSlider::SetContent(const std::string& text, float value, std::function<void(float)> onChange,
                           Color bgColor, int depthOffset) {
    SliderLabel_Label->SetText(text);
    Slider_Slider->SetValue(value, false);
    Slider_Slider->onChange = [this, onChange = std::move(onChange)] {
        SafeInvoke(onChange, Slider_Slider->Value());
        // Written after the owner's callback, so if that moves the slider, the label shows the
        // value it ended on.
        ShowValue();
    };
    ShowValue();
    Backing_Sprite->SetColor(bgColor);
    SetDepthOffset(depthOffset);
}

void CmpSlider::ShowValue() {
    // The value is a fraction: 0.756 becomes 75.6, is rounded and appears as "76%".
    SliderValue_Label->SetText(Localized(std::to_string(RoundToInt(Slider_Slider->Value() * 100)) + "%"));
}
