#pragma once
#include "hub/UIInnerScreen.hpp"

class CmpChallengeSection;
class CmpLevelRewardEntry;
class CmpLevelRewardPage;
class CmpOverdrivePage;
class CountdownLabel;
class KivButton;
class KivCenterOnChild;
class KivLabel;
class Label;
class ScrollView;
class SeasonRewardDef;
class Sprite;
class Widget;
struct ChestRewardData;
struct CollectPendingSeasonRewardsResponse;
struct PlayerSeasonInst;
struct RewardData;
struct RewardInst;

enum class eSeasonEvent { None, BuyBoost };

// The page of the season: challenges, the track of rewards and the pass; between seasons, the time until the next.
// It shows a copy of the player's record, and brings that up to date in a way that the player can watch.
class InnerScreenEvents : public UIInnerScreen {
public:
    static inline Ref<InnerScreenEvents> instance;

    Ptr<PlayerSeasonInst> cachedSeasonInst;
    bool inSomeSortOfTransition = false;   // the hub counts as moving meanwhile
    eSeasonEvent lastSyncEvent = eSeasonEvent::None;
    Color normalTop, normalBot, overdriveTop, overdriveBot;

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Events; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void CenteringTo() override;
    void OnCentered() override;
    void OnLeft() override;
    void Tick(float dt) override;
    void ShowElementBits() override { ShowSeasonElementBits(); }

    void ShowSeasonElementBits();
    void InSomeTransition(bool value) { inSomeSortOfTransition = value; }
    void ClickedSeasonPass();
    void PlayArenaMasterAnim(const std::string& animName);
    Ref<Transform> GetSpTransformToFlyTo() const;
    bool ShouldShowNotif() const;

    // InnerScreenEventsChallenges.cpp
    void RecreateChallenges();
    void OnChallengeCollected(const Ref<Transform>& entry, int rewardedSp);
    static Routine CheckForTodaysChallengeCR();
    Ref<CmpChallengeSection> ActiveSection, CompletedSection;

    // InnerScreenEventsTrack.cpp
    void CenterOnCurrentPage();
    bool IsRewardVisible(const Ref<Transform>& reward) const;

    // InnerScreenEventsSync.cpp
    void CheckPendingRewards();
    void PerformSync();
    void ShowWithNextSync(const RewardData& given);
    void PlayBoostFX(const Ref<Transform>& target = {});

    Ref<Transform> ChallengeBackingBlack_Transform, RewardTitleBacking_Transform,
        SeasonPassButtonBar_Transform, SeasonPassButton_Transform;
    Ref<Transform> SeasonBoostButton_Transform;

private:
    void CopyLiveSeason();
    void SetPlayerProgress();
    void RefreshBoostButton();
    void RefreshPassButton();
    void ClickedOnSeasonShop();
    void TickComingSoon();
    Routine WaitForOfferPopupThenShowTipCR();
    Routine NewSeasonStartingCR();

    void PopulateRewards();
    void RefreshRewards();
    void CenterOn(int index);
    void OnRewardCentered(const Ref<SceneObject>& centeredPage);
    void TickTrack();
    Ref<CmpLevelRewardEntry> EntryOfLevel(int level) const;

    void CollectPendingSeasonRewardsCallback(const CollectPendingSeasonRewardsResponse& response);
    Routine ReplayCR();
    Routine SyncCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal);
    Routine PurchasedSeasonPassCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal);
    Routine SyncOverdriveBasicCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal);
    Routine SyncOverdrivePremCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal);
    Routine CountCR(Ptr<PlayerSeasonInst> shown, int PlayerSeasonInst::*points, int to);
    Routine ShowRewardCR(Ptr<SeasonRewardDef> def, Ref<Transform> from);
    Routine ShowRevealCR(Ptr<RewardInst> reward, Ref<Transform> from);
    Routine OpenChestsCR();
    void FinishSync();

    Ref<Transform> Main_Transform, ComingSoon_Transform, SeasonProgressIcon_Transform,
        SeasonBoostSaleContainer_Transform, ChallengeList_Transform, Stars_Transform, arenaMaster_Transform;
    Ref<Sprite> BG_Sprite, SeasonIcon_Sprite, SeasonProgressFill_Sprite;
    Ref<Label> SeasonTitleLabel_Label, TotalSeasonPointsLabel_Label, SPBonusMultiplier_Label,
        SeasonProgressFillLabel_Label, SeasonProgressLevelLabel_Label, OverdriveLabel_Label,
        RewardPageNumbersLabel_Label, SeasonBoostButtonLabel_Label, SeasonBoostCostLabel_Label,
        SeasonPassButtonAmountLabel_Label, ComingSoonTitleLabel_Label, ComingSoonTimerLabel_Label,
        LastFewSeconds_Label;
    Ref<KivLabel> SeasonPassButtonTitleLabel_KivLabel, SeasonPassButtonDescriptionLabel_KivLabel;
    Ref<CountdownLabel> SeasonTimerLabel_CountdownLabel;
    Ref<Widget> SeasonProgressContainer_Widget, OverdriveProgressContainer_Widget,
        SeasonMaxedContainer_Widget, LeftArrowContainer_Widget, RightArrowContainer_Widget;
    Ref<KivButton> LeftArrow_KivButton, RightArrow_KivButton, LeaderboardButton_KivButton,
        SeasonBoostButtonBacking_KivButton, SeasonMaxedButton_KivButton, SeasonPassButtonFill_KivButton;
    Ref<ScrollView> ChallengeScrollView_ScrollView, LevelRewardsContainer_ScrollView;
    Ref<KivCenterOnChild> Pages_KivCenterOnChild;

    std::vector<Ref<CmpChallengeSection>> challengeSections;
    std::vector<Ref<CmpLevelRewardPage>> levelRewardPages;
    Ref<CmpOverdrivePage> overdrivePage;
    std::vector<Ref<SceneObject>> rewardsPages;   // those of the levels, then that of the overdrive
    int centeredIndex = 0;
    float leftArrowV = 0, rightArrowV = 0, showingOverdriveV = 0;
    bool fullyShowingOverdrive = false, expiredSeason = false, playingNewSeasonEffect = false;
    int64_t _previousSecsLeft = -1, shownSecond = 0;

    std::vector<Ptr<RewardInst>> pendingVisualRewards;   // given, and not shown yet
    std::vector<Ptr<ChestRewardData>> syncChestRewards;
    bool _perfomingSync = false, isCollecting = false;
    float timeMult = 1;
    RoutineHandle tipCR;
};
