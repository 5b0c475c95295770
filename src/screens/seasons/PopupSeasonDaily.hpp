#pragma once
#include "ui/popups/PopupWindow.hpp"

class KivButton;
class Label;
struct SeasonChallengeSchemaDef;

struct SeasonDailyContent {
    std::vector<Ptr<SeasonChallengeSchemaDef>> challenges;   // that the player does not hold yet
    bool newChallenge = false;
    int newChallengeSpBonus = 0, newChallengeCoinBonus = 0;
};

// Hands out today's challenges with the day's bonus.
class PopupSeasonDaily : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;   // the back action collects, too, unless the server has just refused
    Routine TransOutCR() override;

private:
    void TryCollect();

    Ref<Label> RewardLabelChallengeCount_Label, RewardLabelChallenge_Label, RewardLabelGold_Label,
        RewardLabelSP_Label;
    Ref<Transform> RewardIconSP_Transform, RewardIconGold_Transform, RewardIconChallenge_Transform;
    Ref<KivButton> CollectButton_KivButton;
    SeasonDailyContent currentContent;
    bool isCollected = false, hasFailed = false;
};
