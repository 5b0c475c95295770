/*
 * Declares the popup for a list of won rewards together with the content it takes: a title, the
 * rewards and a callback. The popup keeps that content and its reward icons as state between the
 * PopupWindow hooks it overrides.
 */
#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpRewardIcon;
class Label;
struct RewardInst;

struct CollectedRecapContent {
    std::string title;
    std::vector<Ptr<RewardInst>> rewards;
    std::function<void()> onClosed;
};

// Lists everything that was won, until the player taps.
class PopupCollectedRecap : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;
    void OnClosed() override;
    void Cleanup() override;

private:
    Routine ShowCR();
    void CardTapped(CmpRewardIcon& icon);

    Ref<Label> TitleLabel_Label, DescriptionLabel_Label;
    Ref<Transform> Rewards_Transform, Title_Transform;
    Ref<Sprite> Backing_Sprite, Well_Sprite;
    Ptr<CollectedRecapContent> currentContent;
    std::vector<Ref<CmpRewardIcon>> cmps;
    double hurriesUntil = 0;   // game time
};
