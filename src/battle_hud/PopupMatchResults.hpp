/*
 * Declares the results popup and the panel that it uses once for each player. The popup takes a
 * PopupMatchResultContent, sets up both MatchResultSide panels and tells them when to reveal their
 * parts and how long each pop may last. Outcome and rewards are worked out in the popup and read
 * by its show methods.
 */
#pragma once
#include "account/DevicePersistentData.hpp"
#include "hub/MainSelection.hpp"
#include "net/match/MatchUpdate.hpp"
#include "ui/popups/PopupWindow.hpp"

class ChestDef;
class CmpLifeContainer;
class CmpParticleEffect;
class CmpSpinner;
class Grid;
class KivLabel;
class Label;
class TextureWidget;
struct MatchResultsResponse;
struct RuvududoPlayerData;

struct PopupMatchResultContent {
    MatchUpdate::MatchEndData results;
    // TransOutCR leads to this page after the popup has closed.
    eMainSelectionType returnToMainTab = eMainSelectionType::Home;
};

// One player's panel of the results. Its parts are revealed one after the other.
class MatchResultSide : public Component {
public:
    void SetUp(const RuvududoPlayerData& player, bool isEnemy, bool showsTrophies, bool hasWon);
    RoutineHandle RevealName(float popTime);
    RoutineHandle RevealCrown(float popTime);
    void LoseHeart(size_t fromLast);
    size_t HeartCount() const { return hearts.size(); }

    // Public because the popup itself counts up the trophies.
    Ref<Label> StatsTrophiesValue_Label;
    Ref<Widget> Trophies_Widget;

private:
    Ref<Label> StatsName_Label;
    Ref<Sprite> Icon_Sprite, Crown_Sprite;
    Ref<TextureWidget> IconTexture_TextureWidget;
    Ref<Grid> LifeContainer_Grid;
    // Empty until SetUp has spawned the row.
    std::vector<Ref<CmpLifeContainer>> hearts;
};

// How the battle ended, and what it brought: one thing after the other, and faster after a tap.
class PopupMatchResults : public PopupWindow {
public:
    // Through black, from any battle to that page of the hub.
    static Routine GoToMainMenu(eMainSelectionType tab);

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    // The default value means that there is nothing to show, and also serves when no answer comes
    // in time.
    struct Rewards {
        Ptr<ChestDef> chest;
        int coins = 0, crowns = 0;
        bool showDailyMaxGold = false, showMaxChests = false;
        bool isUncounted = false;   // the server could not save the match
    };
    static Rewards RewardsOf(const MatchResultsResponse& answer, const KnownMatches& known);

    void ShowOutcome();
    std::string LastLine() const;
    std::string TipOrLastBlow() const;
    Routine AskForRewardsCR();
    Routine ShowChestResultsCR();
    Routine ShowTrophiesCR();
    Routine ShowSpoilsCR();
    void ShowChest();
    void ShowCoins();
    void ShowCrowns();
    RoutineHandle Reveal(const Ref<Widget>& widget) const;
    void Count(const Ref<Label>& label, int amount) const;
    float Hurried(float seconds) const;
    Seconds Pause() const;

    Color winDimTint, loseDimTint, drawDimTint;
    Ref<MatchResultSide> Our_MatchResultSide, Their_MatchResultSide;
    Ref<KivLabel> ResultLabel_KivLabel, chestLabel_KivLabel;
    Ref<Label> RewardLabel_Label, LoseNoRewardLabel_Label, LoseKilledBy_Label, chestRarityLabel_Label,
        coinAmountLabel_Label, crownAmountLabel_Label, crownLabel_Label;
    Ref<Sprite> chestIcon_Sprite, coinIcon_Sprite, crownIcon_Sprite;
    Ref<Transform> VictoryDetails_Transform, LoseDetails_Transform, DrawDetails_Transform,
        ChestContainer_Transform, CoinContainer_Transform, CoinMaxReachedContainer_Transform,
        CoinAmountContainer_Transform, CrownContainer_Transform, SpinnerContainer_Transform;
    Ref<Widget> OkContainer_Widget;
    Ref<Grid> Spoils_Grid;
    Ref<KivButton> OkButton_KivButton;

    // Set by SetContent and still read at the end of TransOutCR, so it has to stay until then.
    Ptr<PopupMatchResultContent> content;
    MatchUpdate::MatchEndTeamData myTeamData, theirTeamData;
    // Settled in Init; both false means a defeat.
    bool victory = false, draw = false;
    KnownMatches known;   // with this match, if it counts
    // Holds defaults until AskForRewardsCR ends, so it must not be read for the spoils before
    // that.
    Rewards rewards;
    // Spawned once in OnCreated and switched on only while the server is asked.
    Ref<CmpSpinner> spinner;
    // Set only for an epic or legendary chest.
    Ref<CmpParticleEffect> chestGlowEffect;
    // Stays set from the first tap on, until a new showing begins.
    bool clickedToSpeedUp = false;
};
