#pragma once
#include "core/ShakeParams.hpp"
#include "hub/UIInnerScreen.hpp"
#include "screens/seasons/CmpChallengeSection.hpp"
#include "screens/seasons/SeasonReplay.hpp"
#include "ui/WidgetEffects.hpp"
#include <map>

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
class SkeletonAnimation;
class Sprite;
class Widget;
struct ChestRewardData;
struct CollectPendingSeasonRewardsResponse;
struct PlayerSeasonInst;
struct RewardInst;

enum class eSeasonEvent { None, BuyBoost };

// What the page has not shown yet of the player's record.
struct SeasonState {
    bool leveledUp = false, odBLeveledUp = false;   // the second past the last level
    bool challengesReadyToCollect = false, newChallenges = false;
};

// The page of the season: challenges, the track of rewards and the pass; between seasons, the time until the next.
// It shows a copy of the player's record, and brings that up to date in a way that the player can watch.
class InnerScreenEvents : public UIInnerScreen {
public:
    static inline Ref<InnerScreenEvents> instance;

    Ptr<PlayerSeasonInst> cachedSeasonInst;
    bool inSomeSortOfTransition = false;   // the hub counts as moving meanwhile
    eSeasonEvent lastSyncEvent = eSeasonEvent::None;
    SeasonState state;   // as of the last SetStateBools

    Color normalTop, normalBot, overdriveTop, overdriveBot;
    ChallengeColorSection weeklyColors, completedColors;
    ShakeParams onLowTimeShake;
    UIHighlightArgs onLowTimeHighlight;
    float levelUpTime = 0.5f, showLevelRewardTime = 0.3f;   // seconds, times timeMult
    float onClickTimeMult = 0.1f;                           // a tap hurries what is being played

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Events; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void CenteringTo() override;
    void OnCentered() override;
    void OnLeft() override;
    void Tick(float dt) override;
    void ShowElementBits() override { ShowSeasonElementBits(); }
    void ShowAnew() override {
        if (IsSelected()) CheckPendingRewards();
    }

    void ShowSeasonElementBits();
    bool IsStartingSeason() const { return playingNewSeasonEffect; }   // until it was announced
    void InSomeTransition(bool value) { inSomeSortOfTransition = value; }
    void RefreshBoostButton();
    void ClickedSeasonPass();
    void PlayArenaMasterAnim(const std::string& animName);
    Ref<Transform> GetSpTransformToFlyTo() const;

    // InnerScreenEventsChallenges.cpp
    void RecreateChallenges();
    void RefreshChallenges();   // the same challenges, with what their records say now
    void OnChallengeCollected(const Ref<Transform>& entry, int rewardedSp);
    static Routine CheckForTodaysChallengeCR();
    Ref<CmpChallengeSection> ActiveSection, CompletedSection;

    // InnerScreenEventsTrack.cpp
    void CenterOnCurrentPage();
    bool IsRewardVisible(const Ref<Transform>& reward) const;

    // InnerScreenEventsSync.cpp
    bool SetStateBools();   // answers whether the tab deserves a badge
    void CheckPendingRewards();
    void PlayBoostFX(const Ref<Transform>& target = {});

    Ref<Transform> ChallengeBackingBlack_Transform, RewardTitleBacking_Transform,
        SeasonPassButtonBar_Transform, SeasonPassButton_Transform;
    Ref<Transform> SeasonBoostButton_Transform;

private:
    static bool IsSelected();
    void FollowLiveSeason();
    void ShowSeason();
    void SetPlayerProgress();
    void RefreshPassButton();
    void ClickedOnSeasonShop();
    static void MaxedClick();
    void ClickedStar(const Ref<Transform>& star);
    bool CanShowStarParticleEffects() const;
    void TickComingSoon();
    Routine WaitForOfferPopupThenShowTipCR();
    Routine NewSeasonStartingCR();

    void PopulateRewards();
    void RefreshRewards();
    static int PageOf(int level);
    void CenterOn(int index);
    void ClickedLeft() { CenterOn(centeredIndex - 1); }
    void ClickedRight() { CenterOn(centeredIndex + 1); }
    void OnRewardCentered(const Ref<SceneObject>& centeredPage);
    Ref<CmpLevelRewardEntry> EntryOf(int level) const;   // none for the first level
    void TickScrollInput();
    void TickFades();
    void ShowOverdriveLook(float share);

    void CollectPendingSeasonRewardsCallback(const CollectPendingSeasonRewardsResponse& response);
    void PerformSync();
    Ptr<RewardInst> TakePendingVisualReward(SeasonRewardPlace place);
    Routine ReplayCR();
    Routine PlayCR(eSeasonTrack track, std::vector<SeasonStep> steps);
    Routine CountCR(eSeasonTrack track, int to, float seconds);
    Routine ReachLevelCR(int level);
    Routine ShowLevelRewardCR(SeasonRewardPlace place);
    Routine ShowOverdriveRewardCR(SeasonRewardPlace place);
    void ShowOverdriveLevel(eSeasonTrack track, bool isNew);
    Routine UnlockPassCR();
    Routine ShowRewardCR(Ptr<RewardInst> reward, Ref<Transform> from, float pause, float flightTimeMult = 1);
    Routine ShowOtherRewardsCR();
    Routine OpenChestsCR();
    void PlayRewardEntryFX(const Ref<CmpLevelRewardEntry>& rewardUI);

    Ref<Transform> Main_Transform, ComingSoon_Transform, SeasonProgressIcon_Transform,
        SeasonMaxedContainer_Transform, SeasonSaleContainer_Transform, SeasonBoostSaleContainer_Transform,
        ChallengeList_Transform, Stars_Transform, Star1_Transform, Star3_Transform, Particle_Transform,
        Advert_Transform, PassHeading_Transform, TopPassOwned_Transform;
    Ref<SkeletonAnimation> arenaMaster_SkeletonAnimation;
    Ref<Sprite> BG_Sprite, SeasonIcon_Sprite, SeasonProgressFill_Sprite;
    Ref<Label> SeasonTitleLabel_Label, TotalSeasonPointsLabel_Label, SPBonusMultiplier_Label,
        SeasonProgressFillLabel_Label, SeasonProgressLevelLabel_Label, OverdriveLabel_Label,
        RewardPageNumbersLabel_Label, SeasonBoostButtonLabel_Label, SeasonBoostCostLabel_Label,
        SeasonPassButtonAmountLabel_Label, ComingSoonTitleLabel_Label, ComingSoonTimerLabel_Label,
        LastFewSeconds_Label;
    Ref<KivLabel> SeasonPassButtonTitleLabel_KivLabel, SeasonPassButtonDescriptionLabel_KivLabel;
    Ref<CountdownLabel> SeasonTimerLabel_CountdownLabel;
    Ref<Widget> SeasonProgressContainer_Widget, OverdriveProgressContainer_Widget, LeftArrowContainer_Widget,
        RightArrowContainer_Widget;
    Ref<KivButton> LeftArrow_KivButton, RightArrow_KivButton, LeaderboardButton_KivButton,
        SeasonBoostButtonBacking_KivButton, SeasonMaxedButton_KivButton, SeasonPassButtonFill_KivButton;
    Ref<ScrollView> ChallengeScrollView_ScrollView, LevelRewardsContainer_ScrollView;
    Ref<KivCenterOnChild> Pages_KivCenterOnChild;

    std::vector<Ref<CmpChallengeSection>> challengeSections;
    size_t shownChallenges = 0;   // of the record
    std::vector<Ref<CmpLevelRewardPage>> levelRewardPages;
    Ref<CmpOverdrivePage> overdrivePage;
    std::vector<Ref<SceneObject>> rewardsPages;   // those of the levels, then that of the overdrive
    int centeredIndex = 0;
    float leftArrowV = 0, rightArrowV = 0, showingOverdriveV = 0;
    bool fullyShowingOverdrive = false, expiredSeason = false, playingNewSeasonEffect = false;
    bool isSeasonLate = false;   // the server is yet to begin it: the player may go elsewhere meanwhile
    int64_t _previousSecsLeft = -1, shownSecond = 0;

    std::multimap<SeasonRewardPlace, Ptr<RewardInst>> pendingVisualRewards;   // given, and not shown yet
    std::vector<Ptr<ChestRewardData>> syncChestRewards;
    bool _perfomingSync = false;   // or the server is asked for its rewards
    float timeMult = 1;
    RoutineHandle tipCR;
};
