#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;

struct SmallInfoContent {
    std::string title, body;
    std::string iconName;
    std::string rechargeLabel;
    bool isUltimate = false;
};

// A small card about one thing, such as an ability.
class PopupSmallInfo : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;

private:
    Ref<Sprite> Icon_Sprite;
    Ref<Label> Title_Label, Body_Label, RechargeLabel_Label;
    Ref<Transform> UltimateLabel_Transform;
};
