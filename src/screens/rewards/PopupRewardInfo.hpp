#pragma once
#include "ui/popups/PopupWindow.hpp"

class Atlas;
class CmpRewardIcon;
class Label;
class SeasonRewardDef;
struct RewardInst;

// A reward, or else a picture with ready texts.
struct RewardInfoContent {
    Ptr<RewardInst> reward;
    Ptr<Atlas> atlas;
    std::string iconName, title, desc;
};

// Explains one reward.
class PopupRewardInfo : public PopupWindow {
public:
    // What a tap on any reward does. Cards, skins and chests have popups of their own, currencies only a sound: then it
    // answers false.
    static bool ShowInfo(const RewardInst& reward);
    static bool ShowInfo(const SeasonRewardDef& reward);

    void SetContent(const UIContent& content) override;

private:
    Ref<Label> TitleLabel_Label, TypeLabel_Label, DescriptionLabel_Label;
    Ref<Transform> IconDock_Transform;
    Ref<CmpRewardIcon> icon;
};
