#pragma once
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class Sprite;

struct SmallInfoContent {
    std::string title, body;
    std::string iconName;
    std::string rechargeLabel;
    bool isUltimate = false;
};

// A small card about one thing, such as an ability.
class PopupSmallInfo : public UIBase {
public:
    OverlayElementType showMask = OverlayElementType::None;   // what the overlay shows beside it

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    Ref<Sprite> Dim_Sprite, Icon_Sprite;
    Ref<KivButton> Dim_KivButton, exitButtonBacking_KivButton;
    Ref<Label> Title_Label, Body_Label, RechargeLabel_Label;
    Ref<Transform> UltimateLabel_Transform;
    OverlayElementType prevMask = OverlayElementType::None;
};
