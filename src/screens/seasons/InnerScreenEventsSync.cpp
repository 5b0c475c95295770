/*
 * Replays on the season page what the player has gained since it was last shown. The cached season
 * holds what has been shown and the live season what is true; StepsBetween turns the difference
 * into steps. CheckPendingRewards fetches what was earned, the callback sorts it into
 * pendingVisualRewards and syncChestRewards, and PerformSync starts ReplayCR if there is anything
 * to show. The routines then move the cached season forward step by step and take the reward of
 * each place as they reach it. After a replay the check runs again, and once nothing is left the
 * cached season becomes a fresh copy of the live one.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ClickShield.hpp"
#include "hub/MainSelection.hpp"
#include "hub/PopupChain.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "screens/seasons/CmpLevelRewardEntry.hpp"
#include "screens/seasons/CmpOverdrivePage.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// Seconds, times `timeMult`.
constexpr float REST_FILL = 0.5f, PREMIUM_PAUSE = 0.2f, OVERDRIVE_PAUSE = 2;

constexpr float BEFORE_CHESTS = 1;   // seconds in which the last level's effects end

using enum eSeasonTrack;

// timeMult goes back to this when a replay starts, before a pass is unlocked and after a reveal,
// so a hurried pace lasts no longer than that.
static float UsualTimeMult() { return KivUI::CurrentSettings()->seasonFxTime; }

// Works out what deserves a notice and answers whether there is anything at all. The level flags
// compare the cached season with the live one, so they go out once the replay has caught up. The
// challenge flags look at the live season alone and do not depend on a replay.
bool InnerScreenEvents::SetStateBools() {
    // Cleared before the early return, so that without a running season no flag of an earlier call
    // stays set.
    state = {};
    if (!PlayerManager::SeasonsAvailable() || !RunningSeason()) return false;
    // A page in view changes its season by itself, with all that it shows.
    if (!cachedSeasonInst || !IsSelected()) FollowLiveSeason();
    const PlayerSeasonInst &old = *cachedSeasonInst, &live = LiveSeason();
    state.leveledUp = old.level != live.level;
    state.odBLeveledUp = old.overdriveBasicLevel != live.overdriveBasicLevel;
    state.challengesReadyToCollect = std::ranges::any_of(live.challenges, &SeasonChallengeInst::IsReady);
    state.newChallenges = std::ranges::any_of(live.challenges, &SeasonChallengeInst::IsNew);
    return state.leveledUp || state.odBLeveledUp || state.challengesReadyToCollect || state.newChallenges;
}

// Rewards are fetched only where they can be shown.
void InnerScreenEvents::CheckPendingRewards() {
    // A call during a fetch or a replay is dropped. For a replay nothing is lost by this, since
    // ReplayCR calls here again when it ends.
    if (_perfomingSync) return;
    // Set before the branch on purpose: PerformSync works the mark out anew, while on the way
    // through the server it has to hold until release runs.
    inSomeSortOfTransition = true;
    if (!IsSelected() || !LiveSeason().HasPendingRewards()) return PerformSync();
    _perfomingSync = true;
    RefreshRewards();   // a new pass counts at once
    // Both callbacks carry a copy of release, and the copies share this one shield. The optional
    // lets the first of them to run end the shield, without waiting until the last copy is
    // destroyed.
    const auto shield = std::make_shared<std::optional<ClickShield>>(std::in_place);
    ScreenOverlay::instance->ShowPurchasingClickShieldSoon();
    // The overlay and the shield are let go even if the page no longer exists; just the marks need
    // a living page.
    const auto release = [self = Ref(this), shield] {
        ScreenOverlay::instance->ShowPurchasingClickShield(false);
        shield->reset();
        if (self) self->_perfomingSync = self->inSomeSortOfTransition = false;
    };
    // With an answer, release runs first, because PerformSync sets both marks itself. Where
    // release is called alone, the screen is freed and no replay starts.
    PlayerDataMediator::CollectPendingSeasonRewards(
        [self = Ref(this), release](const CollectPendingSeasonRewardsResponse& answer) {
            release();
            if (self) self->CollectPendingSeasonRewardsCallback(answer);
        },
        release);
}

// Also coins, gems and chests: only what the server has given is shown.
void InnerScreenEvents::CollectPendingSeasonRewardsCallback(
    const CollectPendingSeasonRewardsResponse& response) {
    if (!response.noRewards) {
        // The two lists run side by side: the reward at index i belongs to the place at index i.
        // That place is the key by which the replay finds the reward again.
        const RewardData& given = *response.rewardData;
        for (size_t i = 0; i < given.rewards.size(); ++i)
            pendingVisualRewards.emplace(GetValueOrDefaultAt(response.places, int(i)), given.rewards[i]);
        // Chests have no place in the replay. They wait here until OpenChestsCR opens them all
        // after it.
        for (const auto& chest : given.chestRewards) syncChestRewards.push_back(chest);
        PlayerManager::ProcessRewardData(given);
    }
    PerformSync();
}

// Takes the reward out of the map, so that it cannot be shown a second time. Answers null if
// nothing was given for the place, which callers treat as nothing to show. What nobody takes is
// left for ShowOtherRewardsCR.
Ptr<RewardInst> InnerScreenEvents::TakePendingVisualReward(SeasonRewardPlace place) {
    const auto given = pendingVisualRewards.extract(place);
    return given ? given.mapped() : nullptr;
}

// Only what was shown to its end is replaced.
void InnerScreenEvents::PerformSync() {
    // Steps make sense just within one season, on a page in view. Otherwise the cached season
    // stays as it is, so that the gain can still be replayed later, and the notification flags
    // alone are refreshed.
    inSomeSortOfTransition = IsSelected() && !expiredSeason && cachedSeasonInst &&
                             cachedSeasonInst->seasonId == LiveSeason().seasonId;
    if (!inSomeSortOfTransition) return ScreenMain::instance->RefreshNotifFlags();
    // Rewards or chests without any step are reason enough for a replay, for they would otherwise
    // stay unshown.
    _perfomingSync = !StepsBetween(*cachedSeasonInst, LiveSeason()).empty() ||
                     !pendingVisualRewards.empty() || !syncChestRewards.empty();
    // The cached season is not replaced here, since the replay still needs its old state to start
    // from. The copy below is made by a later call that finds nothing more to show.
    if (_perfomingSync) return void(GAME::RunCR(ReplayCR()));
    inSomeSortOfTransition = false;
    // ReachLevelCR chooses its effect by this event, so it must last through the whole replay and
    // is cleared only here.
    lastSyncEvent = eSeasonEvent::None;
    // It has to be a copy: with the live object itself in its place, later progress would show no
    // difference and no replay would start.
    cachedSeasonInst = LiveSeason().Clone();
    RefreshChallenges();
    RefreshRewards();
}

// The steps run inside each other; shield, busy mark and chests belong to the whole.
Routine InnerScreenEvents::ReplayCR() {
    {
        // Both guards end with this block, so that neither is held while the chest screen is open.
        const ClickShield shield;
        const BalancePause balances;
        // Worked out once, before PlayCR begins to change the cached season. Progress that comes
        // in during the replay is left to the check at the end.
        const auto steps = StepsBetween(*cachedSeasonInst, LiveSeason());
        timeMult = UsualTimeMult();
        CenterOnCurrentPage();
        co_yield PlayCR(Basic, steps);
        // Run as two routines of their own, so that both overdrive bars fill at the same time. The
        // loop below waits for the slower one.
        const RoutineHandle overdrive = GAME::RunCR(PlayCR(OverdriveBasic, steps)),
                            premium = GAME::RunCR(PlayCR(OverdrivePremium, steps));
        while (overdrive || premium) co_yield NextFrame{};
        // Holds when premium rewards lag behind the level, as after buying a pass: at level 7 with
        // 0 collected, UnlockPassCR goes through levels 1 to 7.
        if (LiveSeason().HasPass() && cachedSeasonInst->collectedPremRewardLevel < cachedSeasonInst->level)
            co_yield UnlockPassCR();
        co_yield ShowOtherRewardsCR();
        if (!syncChestRewards.empty()) co_yield Seconds{BEFORE_CHESTS};
    }
    co_yield OpenChestsCR();
    // Must come before the check, which returns at once while this mark is set.
    _perfomingSync = false;
    CheckPendingRewards();   // the player may have come further meanwhile
}

// Fills one bar up to where the player has come, and shows what its levels have brought.
Routine InnerScreenEvents::PlayCR(eSeasonTrack track, std::vector<SeasonStep> steps) {
    const auto old = cachedSeasonInst;
    // Holds pointers to the members for points and level, so that the same code can write the bar
    // of any track.
    const SeasonBar bar = BarOf(track);
    for (const SeasonStep& step : steps) {
        if (step.track != track) continue;
        // A full step counts to the end of the bar and then starts the next level at 0. Say a bar
        // stands at 300 of 500 and 280 points came in: the first step counts to 500, the bar is
        // emptied, and the second step counts to 80.
        co_yield CountCR(track, step.points, step.isFull ? levelUpTime : REST_FILL);
        if (step.isFull && track != Basic) co_yield ShowOverdriveRewardCR({track, step.level});
        // Set directly and not by CountCR, which would take the emptied points off totalSp again.
        if (step.isFull) (*old).*bar.points = 0;
        if (step.isFull && track == OverdrivePremium && LiveSeason().HasPass())
            old->collectedOverdrivePremRewardLevel = step.level;
        (*old).*bar.level = step.level;
        SetPlayerProgress();
        // On the basic track a step that fills no bar ends with an effect on the entry of the
        // level now being worked towards, hence step.level + 1.
        if (track != Basic)
            ShowOverdriveLevel(track, step.isFull);
        else if (step.isFull)
            co_yield ReachLevelCR(step.level);
        else
            PlayRewardEntryFX(EntryOf(step.level + 1));
    }
}

// The premium bar of the overdrive fills with points that the total counts with the other bar.
Routine InnerScreenEvents::CountCR(eSeasonTrack track, int to, float seconds) {
    const auto points = BarOf(track).points;
    const auto show = [this, track, points](int value) {
        PlayerSeasonInst& old = *cachedSeasonInst;
        // Adds the difference to the value shown before, so the total comes out right whatever
        // steps the counter takes: from 0 by way of 10 and 25 to 40 it adds 10, 15 and 15. This
        // must happen before the points are overwritten.
        if (track != OverdrivePremium) old.totalSp += value - old.*points;
        old.*points = value;
        SetPlayerProgress();
        overdrivePage->ShowProgress(old);
    };
    const Routine count = KivCR::IntCounter(show, (*cachedSeasonInst).*points, to, seconds * timeMult);
    co_yield count;
}

// With a pass it brings both its rewards, unless that is new and levels before this one still keep theirs.
Routine InnerScreenEvents::ReachLevelCR(int level) {
    const GameDef& tuning = GameDefinition();
    int& unlocked = cachedSeasonInst->collectedPremRewardLevel;
    // Reaching level 8 with 7 unlocked brings both rewards. With 3 unlocked, the premium one waits
    // for UnlockPassCR, which hands out levels 4 to 8 in order.
    const bool bringsBoth = LiveSeason().HasPass() && unlocked == level - 1;
    if (bringsBoth) unlocked = level;
    RefreshRewards();
    KivCR::Pop(SeasonProgressLevelLabel_Label->transform, 0.2f, 0.2f);
    KivCR::Pop(SeasonProgressIcon_Transform, 0.2f, 0.5f);
    ShowLevelUp(SeasonProgressFillLabel_Label->transform->Position(), lastSyncEvent == eSeasonEvent::BuyBoost
                                                                          ? tuning.seasonBoostLevelUpFX
                                                                          : tuning.seasonNormalLevelUpFX);
    if (const auto entry = EntryOf(level)) entry->ShowCollectedCheck(timeMult);
    co_yield ShowLevelRewardCR({Basic, level});
    if (bringsBoth) co_yield ShowLevelRewardCR({Premium, level});
    co_yield Seconds{showLevelRewardTime * timeMult};
    // PlayCR has already stored the new level, so this moves on to the page of the level after it,
    // if that is another one.
    CenterOnCurrentPage();
}

Routine InnerScreenEvents::ShowLevelRewardCR(SeasonRewardPlace place) {
    const auto entry = EntryOf(place.level);
    // Without an entry the reward is not even taken, so it stays in the map and ShowOtherRewardsCR
    // shows it later.
    const auto reward = entry ? TakePendingVisualReward(place) : nullptr;
    if (!reward) co_return;
    LevelRewardTile& tile = place.track == Basic ? entry->Basic() : entry->Premium();
    tile.ShowRewardJuice();
    co_yield ShowRewardCR(reward, reward->CanShowReveal() ? tile.checkMark : tile.icon, PREMIUM_PAUSE);
}

Routine InnerScreenEvents::ShowOverdriveRewardCR(SeasonRewardPlace place) {
    const auto reward = TakePendingVisualReward(place);
    if (!reward) co_return;
    const auto& page = *overdrivePage;
    const Ref<Transform> icon = (place.track == OverdriveBasic ? page.basicIcon : page.premIcon)->transform;
    FlashAll(icon, GameDefinition().fullFlashLongHighlight);
    KivCR::Pop(icon, 0.2f * timeMult, 0.2f);
    // Passes timeMult for the flight as well, so that a hurried replay shortens it along with the
    // pause.
    co_yield ShowRewardCR(reward, icon, OVERDRIVE_PAUSE, timeMult);
}

void InnerScreenEvents::ShowOverdriveLevel(eSeasonTrack track, bool isNew) {
    if (track == OverdriveBasic)
        overdrivePage->RefreshBasicContent(*cachedSeasonInst);
    else
        overdrivePage->RefreshPremContent(*cachedSeasonInst, isNew);
    // A step that fills no bar just redraws the content. Of the two overdrive bars, the premium
    // one pops the label but leaves the level-up effect to the basic one.
    if (!isNew) return;
    KivCR::Pop(OverdriveLabel_Label->transform, 0.2f, 0.2f);
    if (track == OverdriveBasic)
        ShowLevelUp(SeasonProgressFillLabel_Label->transform->Position(),
                    GameDefinition().seasonNormalLevelUpFX);
}

// A pass was bought: every level so far gives up what it has kept for that.
Routine InnerScreenEvents::UnlockPassCR() {
    const auto shown = cachedSeasonInst;
    timeMult = UsualTimeMult();
    for (int level = shown->collectedPremRewardLevel + 1; level <= shown->level; ++level) {
        if (!EntryOf(level)) continue;
        if (PageOf(level) != centeredIndex)
            while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};   // they would slide along
        // CenterOn is asked for just while another page is in the middle; after that the loop
        // merely waits until scrolling has brought the entry into view.
        while (!IsRewardVisible(EntryOf(level)->transform)) {   // another one after a change of language
            if (PageOf(level) != centeredIndex) CenterOn(PageOf(level));
            co_yield NextFrame{};
        }
        co_yield Seconds{PREMIUM_PAUSE * timeMult};
        // Raised one level at a time, so that the refresh and the reward that follow concern this
        // level and later ones keep theirs for now.
        shown->collectedPremRewardLevel = level;
        RefreshRewards();
        co_yield ShowLevelRewardCR({Premium, level});
    }
    CenterOnCurrentPage();
}

// What deserves a moment of its own is revealed, anything else flies.
Routine InnerScreenEvents::ShowRewardCR(Ptr<RewardInst> reward, Ref<Transform> from, float pause,
                                        float flightTimeMult) {
    if (reward->CanShowReveal()) {
        co_yield Rewards::ShowItemReveal(Vec2(from->Position()), reward,
                                         reward->generatedFromRandomCardOfRarity);
        // A hurry from before the reveal ends with it, and what follows runs at the usual pace
        // again.
        timeMult = UsualTimeMult();
    } else {
        const bool isHurried = timeMult == onClickTimeMult;
        Rewards::SpawnVisualRewards(*reward, from,
                                    {.countOverride = isHurried ? 1 : -1, .timeMult = flightTimeMult});
        // Waits for a set time and not for the flight to arrive: a pause of 0.2 with a timeMult of
        // 0.5 lasts 0.1 seconds.
        co_yield Seconds{pause * timeMult};
    }
}

// What belongs to no step that was played: the first level, a finished week.
Routine InnerScreenEvents::ShowOtherRewardsCR() {
    // The map has to end up empty. Otherwise the check after the replay would find rewards in it
    // and start another replay, again and again.
    const auto others = std::exchange(pendingVisualRewards, {});
    for (const auto& [place, reward] : others)
        co_yield ShowRewardCR(reward, GetSpTransformToFlyTo(), OVERDRIVE_PAUSE);
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
}

Routine InnerScreenEvents::OpenChestsCR() {
    if (syncChestRewards.empty()) co_return;
    // Emptied while being handed over, for the same reason as the other rewards.
    const auto chests = ChestsToOpen(std::exchange(syncChestRewards, {}));
    ScreenOverlay::instance->ShowRewards(chests, eMainSelectionType::Events, nullptr, eStoreTabType::Daily);
    // Holds the replay until the chest screen is gone, so that the next check does not start
    // behind it.
    co_yield WhileShownCR<ScreenChestUnlock>();
}

// There may be no entry, as when the level after the last one is asked for; then neither sound nor
// effect is played.
void InnerScreenEvents::PlayRewardEntryFX(const Ref<CmpLevelRewardEntry>& rewardUI) {
    if (!rewardUI) return;
    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    PlayBoostFX(rewardUI->Basic().icon);
    if (LiveSeason().HasPass() && rewardUI->Premium().reward) PlayBoostFX(rewardUI->Premium().icon);
}

// Without a target the effect appears on the boost button.
void InnerScreenEvents::PlayBoostFX(const Ref<Transform>& target) {
    CmpParticleEffect::Spawn(GameDefinition().seasonBoostPurchase,
                             Vec2((target ? target : SeasonBoostButton_Transform)->Position()));
}
