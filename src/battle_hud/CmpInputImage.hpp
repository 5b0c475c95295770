#pragma once
#include "engine/core/Object.hpp"
#include <optional>
#include <string_view>

class Label;
class Sprite;
enum class eInputDevice;

// Shows on a button which key, or which button of a pad, does the same. Only on platforms that have pads.
class CmpInputImage {
public:
    void SetContent(std::string_view actionName, const Ref<Sprite>& icon, const Ref<Label>& label);
    void SetInputTip();   // for the device in use
    void Tick(float dt);

private:
    Ref<Sprite> icon;
    Ref<Label> label;
    int actionId = 0;
    std::optional<eInputDevice> shownDevice;
    float inputCheckTimer = 0;
};
