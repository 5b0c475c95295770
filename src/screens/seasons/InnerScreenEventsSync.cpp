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

static float UsualTimeMult() { return KivUI::CurrentSettings()->seasonFxTime; }

bool InnerScreenEvents::SetStateBools() {
    if (_perfomingSync) return false;   // the replay goes by them
    state = {};
    if (!PlayerManager::SeasonsAvailable() || !RunningSeason()) return false;
    // A page in view changes its season by itself, with all that it shows.
    if (!cachedSeasonInst || !IsSelected()) FollowLiveSeason();
    const PlayerSeasonInst &old = *cachedSeasonInst, &live = LiveSeason();
    state = {.leveledUp = old.level != live.level,
             .spDiff = old.sp != live.sp,
             .boughtSeasonPass = live.HasPass() && !old.HasPass(),
             .odBDiff = old.overdriveBasicSP != live.overdriveBasicSP,
             .odPDiff = old.overdrivePremSP != live.overdrivePremSP,
             .odBLeveledUp = old.overdriveBasicLevel != live.overdriveBasicLevel,
             .odPLeveledUp = old.overdrivePremLevel != live.overdrivePremLevel,
             .challengesReadyToCollect =
                 std::ranges::any_of(live.challenges, &SeasonChallengeInst::IsReady) ||
                 !live.WeeksToCollect().empty(),
             .newChallenges = std::ranges::any_of(live.challenges, &SeasonChallengeInst::IsNew)};
    return state.leveledUp || state.odBLeveledUp || state.challengesReadyToCollect || state.newChallenges;
}

// Rewards are fetched only where they can be shown.
void InnerScreenEvents::CheckPendingRewards() {
    if (_perfomingSync || isCollecting) return;
    inSomeSortOfTransition = true;
    if (!IsSelected() || !LiveSeason().HasPendingRewards()) return PerformSync();
    isCollecting = true;
    const auto shield = std::make_shared<std::optional<ClickShield>>(std::in_place);
    ScreenOverlay::instance->ShowPurchasingClickShieldSoon();
    const auto release = [self = Ref(this), shield] {
        ScreenOverlay::instance->ShowPurchasingClickShield(false);
        shield->reset();
        if (self) self->isCollecting = self->inSomeSortOfTransition = false;
    };
    PlayerDataMediator::CollectPendingSeasonRewards(
        [self = Ref(this), release](const CollectPendingSeasonRewardsResponse& answer) {
            release();
            if (self) self->CollectPendingSeasonRewardsCallback(answer);
        },
        release);
}

void InnerScreenEvents::CollectPendingSeasonRewardsCallback(
    const CollectPendingSeasonRewardsResponse& response) {
    if (!response.noRewards) {
        ScreenOverlay::instance->useGoalCurrencys = ScreenOverlay::instance->pauseCurrencyUpdates = true;
        for (const auto& chest : response.rewardData->chestRewards) syncChestRewards.push_back(chest);
        for (const auto& reward : response.rewardData->rewards) AddPendingVisualReward(reward);
        PlayerManager::ProcessRewardData(*response.rewardData);
    }
    PerformSync();
}

// Also coins, gems and chests: a step flies only what the server has given for it.
void InnerScreenEvents::AddPendingVisualReward(const Ptr<RewardInst>& inst) {
    if (inst->rewardType != eRewardType::None) pendingVisualRewards.push_back(inst);
}

static bool CameOf(const RewardInst& reward, const SeasonRewardDef& def) {
    if (def.rewardType == eRewardType::RandomCardOfRarity)
        return reward.generatedFromRandomCardOfRarity && reward.generatedAmount == def.value;
    return reward.rewardType == def.rewardType && reward.defId == def.typeDefId && reward.amount == def.value;
}

// Only what the server has given is shown, and each once.
Ptr<RewardInst> InnerScreenEvents::TakePendingVisualReward(const Ptr<SeasonRewardDef>& def) {
    const auto given = std::ranges::find_if(pendingVisualRewards,
                                            [&](auto& reward) { return def && CameOf(*reward, *def); });
    if (given == pendingVisualRewards.end()) return nullptr;
    const Ptr<RewardInst> reward = *given;
    pendingVisualRewards.erase(given);
    return reward;
}

void InnerScreenEvents::PerformSync() {
    if (_perfomingSync) return;
    inSomeSortOfTransition = IsSelected() && !expiredSeason && cachedSeasonInst &&
                             cachedSeasonInst->seasonId == LiveSeason().seasonId;
    if (!inSomeSortOfTransition) return ScreenMain::instance->RefreshNotifFlags();
    SetStateBools();
    if (!state.boughtSeasonPass && !state.LevelsDiffer() && !state.OverdriveDiffers() &&
        pendingVisualRewards.empty() && syncChestRewards.empty())
        return FinishSync();
    _perfomingSync = true;
    GAME::RunCR(ReplayCR());
}

// The steps run inside each other; shield, busy mark and chests belong to the whole.
Routine InnerScreenEvents::ReplayCR() {
    syncGoal = LiveSeason().Clone();
    {
        const ClickShield shield;
        timeMult = UsualTimeMult();
        if (state.boughtSeasonPass)
            co_yield PurchasedSeasonPassCR(state.LevelsDiffer() || state.OverdriveDiffers());
        else if (state.LevelsDiffer())
            co_yield SyncCR();
        else if (state.OverdriveDiffers())
            co_yield SyncOverdriveCR();
        co_yield ShowOtherRewardsCR();
        if (!syncChestRewards.empty()) co_yield Seconds{BEFORE_CHESTS};
    }
    ScreenOverlay::instance->NotCountingUpCurrency();
    co_yield OpenChestsCR();
    FinishSync();
}

void InnerScreenEvents::FinishSync() {
    _perfomingSync = inSomeSortOfTransition = false;
    lastSyncEvent = eSeasonEvent::None;
    if (!RunningSeason() || cachedSeasonInst->seasonId != LiveSeason().seasonId) return;
    cachedSeasonInst = LiveSeason().Clone();
    RefreshChallenges();
    RefreshRewards();
    if (overdrivePage) overdrivePage->SetContent(*cachedSeasonInst, false);
    RefreshBoostButton();
}

// The premium bar of the overdrive fills with points that the total counts with the other bar.
Routine InnerScreenEvents::CountCR(int PlayerSeasonInst::*points, int to, float seconds) {
    const auto show = [this, points](int value) {
        PlayerSeasonInst& old = *cachedSeasonInst;
        if (points != &PlayerSeasonInst::overdrivePremSP) old.totalSp += value - old.*points;
        old.*points = value;
        SetPlayerProgress();
        overdrivePage->ShowProgress(old);
    };
    if ((*cachedSeasonInst).*points == to) co_return;
    const Routine count = KivCR::IntCounter(show, (*cachedSeasonInst).*points, to, seconds * timeMult);
    co_yield count;
}

Routine InnerScreenEvents::SyncCR() {
    const GameDef& tuning = GameDefinition();
    const auto old = cachedSeasonInst;
    CenterOnCurrentPage();
    while (old->level < syncGoal->level && !old->Maxed()) {
        co_yield CountCR(&PlayerSeasonInst::sp, old->LevelDef()->spRequired, levelUpTime);
        ++old->level;
        old->sp = 0;
        SetPlayerProgress();
        RefreshBoostButton();
        KivCR::Pop(SeasonProgressLevelLabel_Label->transform, 0.2f, 0.2f);
        KivCR::Pop(SeasonProgressIcon_Transform, 0.2f, 0.5f);
        ShowLevelUp(SeasonProgressFillLabel_Label->transform->Position(),
                    lastSyncEvent == eSeasonEvent::BuyBoost ? tuning.seasonBoostLevelUpFX
                                                            : tuning.seasonNormalLevelUpFX);
        if (currentRewardEntry) co_yield ShowLevelRewardsCR(currentRewardEntry);
        RefreshRewards();
        co_yield Seconds{showLevelRewardTime * timeMult};
        CenterOnCurrentPage();
    }
    co_yield CountCR(&PlayerSeasonInst::sp, syncGoal->sp, REST_FILL);
    PlayRewardEntryFX(currentRewardEntry);
    if (state.OverdriveDiffers()) co_yield SyncOverdriveCR();
}

Routine InnerScreenEvents::ShowLevelRewardsCR(Ref<CmpLevelRewardEntry> completed) {
    completed->ShowCollectedCheck(timeMult);
    if (const auto basic = TakePendingVisualReward(completed->Basic().reward)) {
        const bool reveals = completed->Basic().reward->CanShowReveal();
        if (reveals) timeMult = UsualTimeMult();
        completed->ShowRewardJuiceBasic(CountOverride(), 1, !reveals);
        if (reveals) co_yield ShowRevealCR(basic, Vec2(completed->Basic().checkMark->Position()));
    }
    if (!HasSeasonPass()) co_return;
    if (const auto premium = TakePendingVisualReward(completed->Premium().reward)) {
        const bool reveals = completed->Premium().reward->CanShowReveal();
        if (reveals) timeMult = UsualTimeMult();
        completed->ShowRewardJuicePrem(CountOverride(), 1, !reveals);
        if (reveals)
            co_yield ShowRevealCR(premium, Vec2(completed->Premium().checkMark->Position()));
        else
            co_yield Seconds{PREMIUM_PAUSE * timeMult};
    }
}

Routine InnerScreenEvents::PurchasedSeasonPassCR(bool startWithSpSync) {
    if (startWithSpSync) co_yield SyncCR();
    cachedSeasonInst->seasonPassId = syncGoal->seasonPassId;
    std::vector<std::pair<int, Ref<CmpLevelRewardEntry>>> reached;   // with their pages
    for (int page = 0; page < int(levelRewardPages.size()); ++page)
        for (const Ref<CmpLevelRewardEntry>& entry : levelRewardPages[size_t(page)]->cmps) {
            if (entry->schema->level <= syncGoal->level) reached.emplace_back(page, entry);
            entry->hasSeasonPass = true;
            entry->collected = entry->isCurrent = false;
            entry->SetStatePremium();
        }

    timeMult = UsualTimeMult();
    for (const auto& [page, entry] : reached) {
        if (page != centeredIndex) {
            while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};   // they would slide along
            CenterOn(page);
        }
        while (!IsRewardVisible(entry->transform)) {
            if (page != centeredIndex) CenterOn(page);   // another language has shown all anew
            co_yield NextFrame{};
        }
        entry->isCurrent = true;
        entry->SetStatePremium();
        co_yield Seconds{PREMIUM_PAUSE * timeMult};
        entry->collected = true;
        entry->isCurrent = false;
        entry->SetStatePremium();
        const auto reward = TakePendingVisualReward(entry->Premium().reward);
        if (reward && reward->CanShowReveal())
            co_yield ShowRevealCR(reward, Vec2(entry->Premium().checkMark->Position()));
        else if (reward)
            entry->ShowSeasonPassBoughtJuice(CountOverride(), 1);
    }
    RefreshRewards();
    CenterOnCurrentPage();
}

Routine InnerScreenEvents::SyncOverdriveCR() {
    CenterOnCurrentPage();
    timeMult = UsualTimeMult();
    const RoutineHandle basic = GAME::RunCR(SyncOverdriveBasicCR()),
                        premium = GAME::RunCR(SyncOverdrivePremCR());
    while (basic || premium) co_yield NextFrame{};
}

Routine InnerScreenEvents::SyncOverdriveBasicCR() {
    const auto old = cachedSeasonInst;
    while (old->overdriveBasicLevel < syncGoal->overdriveBasicLevel) {
        co_yield CountCR(&PlayerSeasonInst::overdriveBasicSP, old->Def()->overdriveBasicSpRequired,
                         levelUpTime);
        co_yield ShowOverdriveRewardCR(overdrivePage->basicReward, overdrivePage->basicIcon->transform);
        ShowLevelUp(SeasonProgressFillLabel_Label->transform->Position(),
                    GameDefinition().seasonNormalLevelUpFX);
        ++old->overdriveBasicLevel;
        old->overdriveBasicSP = 0;
        overdrivePage->RefreshBasicContent(*old);
        SetPlayerProgress();
        KivCR::Pop(OverdriveLabel_Label->transform, 0.2f, 0.2f);
    }
    co_yield CountCR(&PlayerSeasonInst::overdriveBasicSP, syncGoal->overdriveBasicSP, REST_FILL);
}

Routine InnerScreenEvents::SyncOverdrivePremCR() {
    const auto old = cachedSeasonInst;
    const Ptr<SeasonDef> def = old->Def();
    while (old->overdrivePremLevel < syncGoal->overdrivePremLevel && !def->premiumRewards.empty()) {
        const int required = ClampedElement(def->premiumRewards, old->overdrivePremLevel).spRequired;
        co_yield CountCR(&PlayerSeasonInst::overdrivePremSP, required, levelUpTime);
        if (HasSeasonPass())
            co_yield ShowOverdriveRewardCR(overdrivePage->currentReward, overdrivePage->premIcon->transform);
        ++old->overdrivePremLevel;
        old->overdrivePremSP = 0;
        overdrivePage->RefreshPremContent(*old, true);
        KivCR::Pop(OverdriveLabel_Label->transform, 0.2f, 0.2f);
    }
    co_yield CountCR(&PlayerSeasonInst::overdrivePremSP, syncGoal->overdrivePremSP, REST_FILL);
}

Routine InnerScreenEvents::ShowOverdriveRewardCR(Ptr<SeasonRewardDef> def, Ref<Transform> icon) {
    const auto reward = TakePendingVisualReward(def);
    if (!reward) co_return;
    FlashAll(icon, GameDefinition().fullFlashLongHighlight);
    KivCR::Pop(icon, 0.2f * timeMult, 0.2f);
    if (def->CanShowReveal()) {
        co_yield ShowRevealCR(reward, Vec2(icon->Position()));
        co_return;
    }
    FlySeasonReward(*reward, icon, CountOverride(), timeMult);
    co_yield Seconds{OVERDRIVE_PAUSE * timeMult};
}

Routine InnerScreenEvents::ShowRevealCR(Ptr<RewardInst> reward, Vec2 spawnPos) {
    co_yield Rewards::ShowItemReveal(spawnPos, reward, reward->generatedFromRandomCardOfRarity);
    timeMult = UsualTimeMult();
}

// What belongs to no step that was played: the first level, a finished week, the goods of a pass.
Routine InnerScreenEvents::ShowOtherRewardsCR() {
    const auto others = std::exchange(pendingVisualRewards, {});
    for (const auto& reward : others) {
        const Ref<Transform> from = GetSpTransformToFlyTo();
        if (reward->CanShowReveal()) {
            co_yield ShowRevealCR(reward, Vec2(from->Position()));
        } else {
            FlySeasonReward(*reward, from, CountOverride(), 1);
            co_yield Seconds{OVERDRIVE_PAUSE * timeMult};
        }
    }
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
}

Routine InnerScreenEvents::OpenChestsCR() {
    if (syncChestRewards.empty()) co_return;
    const auto chests = ChestsToOpen(std::exchange(syncChestRewards, {}));
    ScreenOverlay::instance->ShowRewards(chests, eMainSelectionType::Events, nullptr, eStoreTabType::Daily);
    co_yield WhileShownCR<ScreenChestUnlock>();
}

void InnerScreenEvents::PlayRewardEntryFX(const Ref<CmpLevelRewardEntry>& rewardUI) {
    if (!rewardUI) return;
    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    PlayBoostFX(rewardUI->Basic().icon);
    if (rewardUI->hasSeasonPass && rewardUI->Premium().reward) PlayBoostFX(rewardUI->Premium().icon);
}

void InnerScreenEvents::PlayBoostFX(const Ref<Transform>& target) {
    CmpParticleEffect::Spawn(GameDefinition().seasonBoostPurchase,
                             Vec2((target ? target : SeasonBoostButton_Transform)->Position()));
}
