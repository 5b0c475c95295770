#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/OverwriteInst.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "app/PopupChain.hpp"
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
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/CmpUnlockedItem.hpp"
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

constexpr float FILL_SECONDS = 0.5f, LEVEL_PAUSE = 0.3f, UNLOCK_PAUSE = 0.2f;   // times `timeMult`

static float UsualTimeMult() { return KivUI::CurrentSettings()->seasonFxTime; }

static auto ProgressOf(const PlayerSeasonInst& s) {
    return std::tie(s.level, s.sp, s.overdriveBasicLevel, s.overdriveBasicSP, s.overdrivePremLevel,
                    s.overdrivePremSP, s.seasonPassId);
}

// Rewards are fetched only where they can be shown.
void InnerScreenEvents::CheckPendingRewards() {
    if (_perfomingSync || isCollecting) return;
    inSomeSortOfTransition = true;
    if (ScreenMain::instance->selected != eMainSelectionType::Events || !LiveSeason().HasPendingRewards())
        return PerformSync();
    isCollecting = true;
    const auto shield = std::make_shared<std::optional<ClickShield>>(std::in_place);
    const auto release = [self = Ref(this), shield] {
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
        ShowWithNextSync(*response.rewardData);
        for (const auto& reward : response.rewardData->rewards) {
            if (reward->rewardType != eRewardType::Card) continue;
            const auto owned = PlayerManager::cards.GetInst(reward->defId);
            CmpUnlockedItem::cachedCardCounts[reward->defId] = owned ? owned->progress : 0;
        }
        PlayerManager::ProcessRewardData(*response.rewardData);
    }
    OverwriteInst(LiveSeason(), *response.seasonInst);
    PerformSync();
}

void InnerScreenEvents::ShowWithNextSync(const RewardData& given) {
    pendingVisualRewards.insert(pendingVisualRewards.end(), given.rewards.begin(), given.rewards.end());
    syncChestRewards.insert(syncChestRewards.end(), given.chestRewards.begin(), given.chestRewards.end());
}

void InnerScreenEvents::PerformSync() {
    if (_perfomingSync) return;
    const bool isShown = ScreenMain::instance->selected == eMainSelectionType::Events && !expiredSeason &&
                         cachedSeasonInst && cachedSeasonInst->seasonId == LiveSeason().seasonId;
    inSomeSortOfTransition = isShown;
    if (!isShown) return ScreenMain::instance->RefreshNotifFlags();
    if (ProgressOf(*cachedSeasonInst) == ProgressOf(LiveSeason()) && pendingVisualRewards.empty() &&
        syncChestRewards.empty())
        return FinishSync();
    _perfomingSync = true;
    GAME::RunCR(ReplayCR());
}

Routine InnerScreenEvents::ReplayCR() {
    const auto shown = cachedSeasonInst, goal = LiveSeason().Clone();
    {
        const ClickShield shield;
        timeMult = UsualTimeMult();
        CenterOnCurrentPage();
        co_yield SyncCR(shown, goal);
        co_yield SyncOverdriveBasicCR(shown, goal);
        co_yield SyncOverdrivePremCR(shown, goal);
        if (goal->HasPass() && !shown->HasPass()) co_yield PurchasedSeasonPassCR(shown, goal);
        // What belongs to no step that was played: a finished week, the levels of an earlier session.
        const auto others = std::exchange(pendingVisualRewards, {});
        for (const auto& reward : others) co_yield ShowRevealCR(reward, SeasonProgressIcon_Transform);
        while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
    }
    ScreenOverlay::instance->useGoalCurrencys = false;
    ScreenOverlay::instance->NotCountingUpCurrency();
    CmpUnlockedItem::cachedCardCounts.clear();
    co_yield OpenChestsCR();
    FinishSync();
}

void InnerScreenEvents::FinishSync() {
    _perfomingSync = inSomeSortOfTransition = false;
    lastSyncEvent = eSeasonEvent::None;
    if (!RunningSeason()) return;
    cachedSeasonInst = LiveSeason().Clone();
    RecreateChallenges();
    RefreshRewards();
    RefreshBoostButton();
    RefreshPassButton();
}

// The premium bar of the overdrive fills with points that the total has counted already.
Routine InnerScreenEvents::CountCR(Ptr<PlayerSeasonInst> shown, int PlayerSeasonInst::*points, int to) {
    const auto show = [this, shown, points](int value) {
        if (points != &PlayerSeasonInst::overdrivePremSP) shown->totalSp += value - (*shown).*points;
        (*shown).*points = value;
        SetPlayerProgress();
        overdrivePage->ShowProgress(*shown);
    };
    if ((*shown).*points == to) co_return;
    const Routine count = KivCR::IntCounter(show, (*shown).*points, to, FILL_SECONDS * timeMult);
    co_yield count;
}

Routine InnerScreenEvents::SyncCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal) {
    const GameDef& tuning = GameDefinition();
    while (shown->level < goal->level && !shown->Maxed()) {
        co_yield CountCR(shown, &PlayerSeasonInst::sp, shown->LevelDef()->spRequired);
        ++shown->level;
        shown->sp = 0;
        SetPlayerProgress();
        RefreshBoostButton();
        KivCR::Pop(SeasonProgressLevelLabel_Label->transform, 0.2f, 0.2f);
        KivCR::Pop(SeasonProgressIcon_Transform, 0.2f, 0.5f);
        ShowLevelUp(SeasonProgressFillLabel_Label->transform->Position(),
                    lastSyncEvent == eSeasonEvent::BuyBoost ? tuning.seasonBoostLevelUpFX
                                                            : tuning.seasonNormalLevelUpFX);
        if (const Ref<CmpLevelRewardEntry> entry = EntryOfLevel(shown->level)) {
            const auto basic = entry->RegularTrack_LevelRewardTile,
                       premium = entry->SeasonTrack_LevelRewardTile;
            co_yield ShowRewardCR(basic->reward, basic->transform);
            if (shown->HasPass()) co_yield ShowRewardCR(premium->reward, premium->transform);
        }
        RefreshRewards();
        co_yield Seconds{LEVEL_PAUSE * timeMult};
        CenterOnCurrentPage();
    }
    co_yield CountCR(shown, &PlayerSeasonInst::sp, goal->sp);
    if (const auto entry = EntryOfLevel(shown->level + 1)) {
        KivAudio::PlaySound(eSoundFXType::LevelupBurst);
        PlayBoostFX(entry->RegularTrack_LevelRewardTile->icon);
        if (shown->HasPass()) PlayBoostFX(entry->SeasonTrack_LevelRewardTile->icon);
    }
}

Routine InnerScreenEvents::PurchasedSeasonPassCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal) {
    for (int level = 2; level <= goal->level; ++level) {
        const auto entry = EntryOfLevel(level);
        if (!entry) continue;
        CenterOn((level - 2) / CmpLevelRewardPage::MAX_CMPS_PER_PAGE);
        co_yield Seconds{UNLOCK_PAUSE * timeMult};
        entry->ShowFor(goal->level, true);
        co_yield ShowRewardCR(entry->SeasonTrack_LevelRewardTile->reward,
                              entry->SeasonTrack_LevelRewardTile->transform);
    }
    shown->seasonPassId = goal->seasonPassId;
    RefreshRewards();
    CenterOnCurrentPage();
}

Routine InnerScreenEvents::SyncOverdriveBasicCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal) {
    const Ptr<SeasonDef> def = shown->Def();
    while (shown->overdriveBasicLevel < goal->overdriveBasicLevel) {
        co_yield CountCR(shown, &PlayerSeasonInst::overdriveBasicSP, def->overdriveBasicSpRequired);
        co_yield ShowRewardCR(overdrivePage->basicIcon->currentDef, overdrivePage->basicIcon->transform);
        ++shown->overdriveBasicLevel;
        shown->overdriveBasicSP = 0;
        RefreshRewards();
        ShowLevelUp(OverdriveLabel_Label->transform->Position(), GameDefinition().seasonNormalLevelUpFX);
        KivCR::Pop(OverdriveLabel_Label->transform, 0.2f, 0.2f);
        co_yield Seconds{2 * timeMult};
    }
    co_yield CountCR(shown, &PlayerSeasonInst::overdriveBasicSP, goal->overdriveBasicSP);
}

Routine InnerScreenEvents::SyncOverdrivePremCR(Ptr<PlayerSeasonInst> shown, Ptr<PlayerSeasonInst> goal) {
    const Ptr<SeasonDef> def = shown->Def();
    while (shown->overdrivePremLevel < goal->overdrivePremLevel && !def->premiumRewards.empty()) {
        const auto step = ClampedElement(def->premiumRewards, shown->overdrivePremLevel);
        co_yield CountCR(shown, &PlayerSeasonInst::overdrivePremSP, step.spRequired);
        if (shown->HasPass()) co_yield ShowRewardCR(step.RewardDef(), overdrivePage->premIcon->transform);
        ++shown->overdrivePremLevel;
        shown->overdrivePremSP = 0;
        RefreshRewards();
    }
    co_yield CountCR(shown, &PlayerSeasonInst::overdrivePremSP, goal->overdrivePremSP);
}

static bool CameOf(const RewardInst& reward, const SeasonRewardDef& def) {
    if (def.rewardType == eRewardType::RandomCardOfRarity)
        return reward.generatedFromRandomCardOfRarity && reward.generatedAmount == def.value;
    return reward.rewardType == def.rewardType && reward.defId == def.typeDefId && reward.amount == def.value;
}

// Only what the server has given is shown, and each once.
Routine InnerScreenEvents::ShowRewardCR(Ptr<SeasonRewardDef> def, Ref<Transform> from) {
    if (!def) co_return;
    const auto given =
        std::ranges::find_if(pendingVisualRewards, [&](auto& reward) { return CameOf(*reward, *def); });
    if (given == pendingVisualRewards.end()) co_return;
    const Ptr<RewardInst> reward = *given;
    pendingVisualRewards.erase(given);
    FlashAll(from, GameDefinition().fullFlashLongHighlight);
    KivCR::Pop(from, 0.2f * timeMult, 0.2f);
    co_yield ShowRevealCR(reward, from);
}

Routine InnerScreenEvents::ShowRevealCR(Ptr<RewardInst> reward, Ref<Transform> from) {
    if (reward->CanShowReveal()) {
        co_yield Morvane::ShowItemReveal(Vec2(from->Position()), reward,
                                         reward->generatedFromRandomCardOfRarity);
        timeMult = UsualTimeMult();
        co_return;
    }
    const bool isHurried = timeMult < UsualTimeMult();
    Morvane::SpawnVisualRewards(*reward, from,
                                {.countOverride = isHurried ? 1 : -1,
                                 .useGoalCurrencys = ScreenOverlay::instance->useGoalCurrencys,
                                 .timeMult = timeMult});
    co_yield Seconds{LEVEL_PAUSE * timeMult};
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
}

Routine InnerScreenEvents::OpenChestsCR() {
    if (syncChestRewards.empty()) co_return;
    std::vector<Ptr<OpenChestData>> chests;
    for (const auto& chest : std::exchange(syncChestRewards, {}))
        chests.push_back(Ptr<OpenChestData>::Make(chest->rewardData, chest->defId));
    ScreenOverlay::instance->ShowRewards(chests, eMainSelectionType::Events, nullptr, eStoreTabType::Daily);
    co_yield WhileShownCR<ScreenChestUnlock>();
}

void InnerScreenEvents::PlayBoostFX(const Ref<Transform>& target) {
    CmpParticleEffect::Spawn(GameDefinition().seasonBoostPurchase,
                             Vec2((target ? target : SeasonBoostButton_Transform)->Position()));
}
