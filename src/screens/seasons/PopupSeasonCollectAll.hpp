#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpRewardIcon;
class KivButton;
class KivCenterOnChild;
class KivLabel;
class ScrollView;
struct EndOfSeasonRewardData;

struct SeasonCollectAllContent {
    Ptr<EndOfSeasonRewardData> data;
};

// Shows what the player had not collected when a season ended. The account has it already, but for what chests hold.
class PopupSeasonCollectAll : public PopupWindow {
public:
    float waitBetweenCollect = 0.3f;   // seconds
    float centerOnCollectMult = 4;     // on the strip's spring

    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;
    void OnClosed() override;
    void Cleanup() override;
    bool CanCloseWithEscape() override { return !inCollectSequence && PopupWindow::CanCloseWithEscape(); }

private:
    void OnDimClicked() override { Collect(); }
    Routine ShowCR();
    void Collect();
    Routine CenterOnCR(Ref<Transform> icon);
    Routine CollectCR();

    Ref<ScrollView> RewardContainer_ScrollView;
    Ref<KivCenterOnChild> Rewards_KivCenterOnChild;
    Ref<Transform> CollectButtonContainer_Transform;
    Ref<KivButton> CollectButton_KivButton;
    Ref<KivLabel> CollectLabel_KivLabel;
    Ptr<EndOfSeasonRewardData> data;
    std::vector<Ref<CmpRewardIcon>> cmps;
    bool inCollectSequence = false, isCollected = false;
};
