#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/team/PopupLevelUp.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/UILiveEffect.hpp"

constexpr float COUNT_SECONDS = 2;
constexpr float LEVEL_FILL_SECONDS = 0.5f;
constexpr float XP_ARRIVED = 0.01f;   // as near as this counts as there

void ScreenOverlay::RefreshBalances() {
    if (pauseCurrencyUpdates || useGoalCurrencys) return;
    const PlayerClientData& player = *PlayerManager::playerData;
    if (std::exchange(lastSoftCurrency, player.softCurrency) != player.softCurrency)
        softCurVal_Label->SetText(ToCommaString(player.softCurrency));
    if (std::exchange(lastHardCurrency, player.hardCurrency) != player.hardCurrency)
        hardCurVal_Label->SetText(ToCommaString(player.hardCurrency));
}

void ScreenOverlay::RefreshWildcards() {
    using enum eRarityType;
    for (const auto& [label, rarity] : {std::pair{WildcardRareLabel_Label, Rare},
                                        {WildcardEpicLabel_Label, Epic},
                                        {WildcardLegendaryLabel_Label, Legendary},
                                        {WildcardHeroLabel_Label, Heroic}})
        label->SetText(ToCommaString(PlayerManager::GetWildcardCount(rarity)));
}

void ScreenOverlay::CountUpCurrentCurrency(eSoundFXType tickSound, eSoundFXType finalSound) {
    if (!useGoalCurrencys && (!pauseCurrencyUpdates || inCurrencyCount)) return;
    inCurrencyCount = true;
    const PlayerClientData& player = *PlayerManager::playerData;
    const int64_t softFrom = lastSoftCurrency, hardFrom = lastHardCurrency;
    lastSoftCurrency = useGoalCurrencys ? softFrom + goalSoftCurrency : player.softCurrency;
    lastHardCurrency = useGoalCurrencys ? hardFrom + goalHardCurrency : player.hardCurrency;
    goalSoftCurrency = goalHardCurrency = 0;

    const auto count = [&](RoutineHandle& counting, const Ref<Label>& label, int64_t from, int64_t to,
                           bool isLast) {
        if (from != to) GAME::StopCR(counting);
        GAME::CountUpOptions options{.countTime = COUNT_SECONDS,
                                     .countCurve = KivUI::curves().reallyFastToSlow,
                                     .finalCountSound = int(finalSound),
                                     .tickSound = int(tickSound),
                                     .popNumber = false};
        // Another flight may have ended the pause meanwhile, and the balance have gone past this count's end.
        options.onFinished = [self = Ref(this), label, isLast] {
            if (!self) return;
            const bool isHard = label == self->hardCurVal_Label;
            label->SetText(ToCommaString(isHard ? self->lastHardCurrency : self->lastSoftCurrency));
            if (isLast) self->NotCountingUpCurrency();
        };
        const auto started = GAME::CountUp(label, from, to, std::move(options));
        if (started) counting = started;
    };
    const bool hardChanges = hardFrom != lastHardCurrency;
    count(hardCurSyncCR, hardCurVal_Label, hardFrom, lastHardCurrency, hardChanges);
    count(softCurSyncCR, softCurVal_Label, softFrom, lastSoftCurrency, !hardChanges);
}

void ScreenOverlay::CountUpGoals() {
    if (goalSoftCurrency > 0 || goalHardCurrency > 0)
        CountUpCurrentCurrency(eSoundFXType::BubbleLevelTick, eSoundFXType::StatFinalTicker);
    else if (!inCurrencyCount)
        NotCountingUpCurrency();
}

void ScreenOverlay::NotCountingUpCurrency() {
    inCurrencyCount = pauseCurrencyUpdates = useGoalCurrencys = false;
}

// What it takes to leave a level; none at the highest one.
static Ptr<PlayerLevelDef> LevelAfter(uint32_t level) {
    return DefManager::globalGameDefs->GetPlayerLevelDef(std::max(level, 1u));
}

void ScreenOverlay::TickPlayerLevelBar() {
    if (pausePlayerXpBarTick || !DefManager::globalGameDefs) return;
    const PlayerClientData& player = *PlayerManager::playerData;
    if (!setInitialLevelAndXp) ForceSnapLevelAndProgress();
    const auto next = LevelAfter(currentLevel);
    // A lost upgrade may be found when the player has gone on to a match: its level waits for the hub.
    const bool canTell =
        ScreenLevelUp::inLevelUpSequence || KivUI::IsShowingUI<PopupLevelUp>() || IsHubFree();
    if (currentLevel < player.level && !canTell) return;
    if (currentLevel < player.level && !std::exchange(handlingLevelUp, true)) {
        KivAudio::PlaySound(eSoundFXType::PlayerLevelFill);
        currentLevelFillV = 0;
    }
    const float target = !handlingLevelUp ? float(player.xp)
                         : next           ? float(next->xpRequired)
                                          : currentVisualXP;
    currentVisualXP =
        WidgetExtensions::SmoothTo(currentVisualXP, target, currentLevelFillV, LEVEL_FILL_SECONDS);
    if (std::abs(currentVisualXP - target) < XP_ARRIVED) currentVisualXP = target;
    ShowLevelProgress(next);
    if (!handlingLevelUp)
        profileLevel_Label->SetNumber(int(currentLevel));
    else if (RoundToInt(currentVisualXP) >= int(target))
        GainLevel(next);
}

void ScreenOverlay::ShowLevelProgress(const Ptr<PlayerLevelDef>& next) {
    const int required = next ? next->xpRequired : 0;
    LevelBarFill_Sprite->SetFillAmount(required > 0 ? Clamp01(currentVisualXP / float(required)) : 1);
    const int shown = int(currentVisualXP + 0.5f), before = std::exchange(lastVisualXP, shown);
    if (shown == before) return;
    if (before != -1) KivAudio::PlaySound(eSoundFXType::PlayerLevelTick);
    if (!next)
        LevelBarLabel_Label->SetText(KivLoc::GetText("ui_maxed"));
    else
        LevelBarLabel_Label->SetText(required < 1 ? ""
                                                  : ToCommaString(shown) + "/" + ToCommaString(required));
}

void ScreenOverlay::GainLevel(const Ptr<PlayerLevelDef>& reached) {
    ++currentLevel;
    handlingLevelUp = currentLevel < PlayerManager::PlayerLevel();
    if (InnerScreenHome::instance) InnerScreenHome::instance->RefreshCrownEnergy();

    pausePlayerXpBarTick = true;
    LevelBarFill_Sprite->SetFillAmount(1);
    SetEnabledTo(LevelBarFill_UILiveEffect, true);
    const PlayerLevelUpContent content{reached, int(currentLevel), [self = Ref(this)] {
                                           if (self) self->BeginLevel();
                                       }};
    if (!KivUI::IsShowingUI<PopupLevelUp>()) return KivUI::Queue<PopupLevelUp>(content);
    PopupLevelUp::instance->SetContent(content);
    PopupLevelUp::instance->LevelUpEffect();
}

void ScreenOverlay::BeginLevel() {
    pausePlayerXpBarTick = false;
    SetEnabledTo(LevelBarFill_UILiveEffect, false);
    currentVisualXP = currentLevelFillV = 0;
    lastVisualXP = -1;
    profileLevel_Label->SetNumber(int(currentLevel));
    GAME::FlashAndPop(profileLevel_Label);
}

void ScreenOverlay::ForceSnapLevelAndProgress() {
    CmpChestPip::DestroyAll();
    setInitialLevelAndXp = true;
    handlingLevelUp = false;
    currentLevel = PlayerManager::PlayerLevel();
    currentVisualXP = float(PlayerManager::XP());
    currentLevelFillV = 0;
    lastVisualXP = -1;
    SetEnabledTo(LevelBarFill_UILiveEffect, false);
    ShowLevelProgress(LevelAfter(currentLevel));
}

void ScreenOverlay::GainXPEffect() {
    constexpr float POP_SECONDS = 0.2f, POP_GROWTH = 0.4f;
    KivCR::Pop(XPIcon_Sprite->transform, POP_SECONDS, POP_GROWTH);
    KivCR::Pop(LevelBarLabel_Label->transform, POP_SECONDS, POP_GROWTH);
    WidgetEffects::HighlightClick({XPIcon_Sprite, LevelBarLabel_Label, LevelBarFill_Sprite});
}
