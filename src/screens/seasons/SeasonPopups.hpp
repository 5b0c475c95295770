#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpRewardIcon;
class KivButton;
class KivCenterOnChild;
class KivLabel;
class Label;
class ScrollView;
class SeasonHero;
class Sprite;
class Widget;
struct EndOfSeasonRewardData;
struct PlayerSeasonInst;
struct SeasonChallengeInst;

struct SeasonChallengeContent {
    Ptr<SeasonChallengeInst> challengeInst;
};

// What a challenge asks for, and how far the player has come.
class PopupSeasonChallengeInfo : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;

private:
    Ref<Label> TitleLabel_Label, DescriptionLabel_Label, FillLabel_Label, RewardLabel_Label;
    Ref<Sprite> Fill_Sprite;
};

struct SeasonDailyContent {
    int challenges = 0;   // that the player does not hold yet
    int newChallengeSpBonus = 0, newChallengeCoinBonus = 0;
};

// Hands out today's challenges with the day's bonus.
class PopupSeasonDaily : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransOutCR() override;

private:
    void TryCollect();

    Ref<Label> RewardLabelChallengeCount_Label, RewardLabelChallenge_Label, RewardLabelGold_Label,
        RewardLabelSP_Label;
    Ref<Transform> RewardIconSP_Transform, RewardIconGold_Transform, RewardIconChallenge_Transform;
    Ref<KivButton> CollectButton_KivButton;
    SeasonDailyContent currentContent;
    bool isCollected = false;
};

struct SeasonStartContent {
    Ptr<PlayerSeasonInst> seasonInst;
};

// Announces a season with its hero.
class PopupSeasonStart : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;

private:
    std::array<Ref<Widget>, 4> Parts() const;

    Ref<Label> titleLabel_Label, subtitleLabel_Label, descriptionLabel_Label;
    Ref<Sprite> continueButton_Sprite;
    Ref<SeasonHero> HeroAnimation_SeasonHero;
};

struct SeasonCollectAllContent {
    Ptr<EndOfSeasonRewardData> data;
};

// Shows what the player had not collected when a season ended. The account has it already.
class PopupSeasonCollectAll : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;
    void OnClosed() override;
    void Cleanup() override;
    bool CanCloseWithEscape() override { return !collecting && PopupWindow::CanCloseWithEscape(); }

private:
    void OnDimClicked() override;
    Routine CollectCR();

    Ref<ScrollView> RewardContainer_ScrollView;
    Ref<KivCenterOnChild> Rewards_KivCenterOnChild;
    Ref<KivButton> CollectButton_KivButton;
    Ref<KivLabel> CollectLabel_KivLabel;
    Ptr<EndOfSeasonRewardData> data;
    std::vector<Ref<CmpRewardIcon>> cmps;
    RoutineHandle collecting;
    bool isCollected = false;
};
