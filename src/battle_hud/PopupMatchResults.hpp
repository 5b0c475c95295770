#pragma once
#include "core/RoutineHost.hpp"
#include "net/match/MatchUpdate.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpSpinner;
class Grid;
class KivButton;
class Label;
struct MatchResultsResponse;

// How the battle ended, and what it brought: one thing after the other, and faster after a tap.
class PopupMatchResults : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;
    Routine TransInCR() override;

    Ref<Label> ResultLabel_Label, OurStatsName_Label, TheirStatsName_Label, OurStatsTrophiesValue_Label,
        TheirStatsTrophiesValue_Label, RewardLabel_Label, LoseNoRewardLabel_Label, LoseKilledBy_Label,
        chestRarityLabel_Label, coinAmountLabel_Label, crownAmountLabel_Label;
    Ref<Sprite> PlayerIcon_Sprite, OpponentIcon_Sprite, chestIcon_Sprite;
    Ref<Sprite> OurHeart1_Sprite, OurHeart2_Sprite, OurHeart3_Sprite, TheirHeart1_Sprite, TheirHeart2_Sprite,
        TheirHeart3_Sprite;
    Ref<Transform> VictoryDetails_Transform, OurTrophies_Transform, TheirTrophies_Transform,
        ChestContainer_Transform, CoinContainer_Transform, CrownContainer_Transform, OkContainer_Transform,
        SpinnerContainer_Transform;
    Ref<Grid> Spoils_Grid;
    Ref<KivButton> OkButton_KivButton;

private:
    struct Rewards {
        bool received = false;
        int64_t newChestId = 0;
        int coins = 0, crowns = 0;
    };
    void ShowOutcome();
    std::string KilledBy() const;
    Routine ShowChestResultsCR();
    Routine AskForRewardsCR();
    Routine RevealCR(Ref<Transform> block, Ref<Label> amountLabel, int amount, int sound);
    Seconds Pause() const;

    MatchUpdate::MatchEndTeamData own, other;
    bool victory = false, draw = false;
    Rewards rewards;
    Ref<CmpSpinner> spinner;
    float currentClickMult = 1;   // of every pause and count
};
