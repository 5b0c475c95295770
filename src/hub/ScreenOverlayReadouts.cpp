/*
 * Keeps the overlay's soft and hard currency, wildcard counts and player level bar in step with
 * PlayerManager. Balances are either written at once or counted up, and both ways go through the
 * amount remembered in Balance. The level bar runs on its own copy of level and XP, which trails
 * the account: each tick moves the XP towards a target, and a full bar raises the level by one and
 * hands over to PopupLevelUp. The bar then stands still until the popup's callback starts the next
 * level. The first tick with definitions loaded copies the account's values without any of this.
 */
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

// An unchanged amount returns before StopCR, so a refresh during a count towards that same amount
// lets it run on. A different amount ends the count and is written at once.
void ScreenOverlay::Balance::Show(int64_t amount) {
    if (std::exchange(shown, amount) == amount) return;
    GAME::StopCR(counting);
    label->SetText(ToCommaString(amount));
}

void ScreenOverlay::Balance::CountTo(int64_t amount) {
    // The target is remembered at once, not when the digits get there. If a count from 100 to 150
    // is interrupted by a new target of 180, the next one starts at 150, whatever the label
    // showed.
    const int64_t before = std::exchange(shown, amount);
    if (before == amount) return;
    GAME::StopCR(counting);
    counting = GAME::CountUp(label, before, amount,
                             {.countTime = COUNT_SECONDS,
                              .countCurve = KivUI::curves().reallyFastToSlow,
                              .finalCountSound = int(eSoundFXType::StatFinalTicker),
                              .tickSound = int(eSoundFXType::BubbleLevelTick),
                              .popNumber = false});
}

void ScreenOverlay::RefreshBalances() {
    if (BalancePause::IsOn()) return;
    softCurrency.Show(PlayerManager::SoftCurrency());
    hardCurrency.Show(PlayerManager::HardCurrency());
}

void ScreenOverlay::CountUpCurrentCurrency(eCurrencyType currency, int64_t landed) {
    const bool isHard = currency == eCurrencyType::HardCurrency;
    Balance& balance = isHard ? hardCurrency : softCurrency;
    const int64_t held = isHard ? PlayerManager::HardCurrency() : PlayerManager::SoftCurrency();
    // What landed is added to the remembered amount, never beyond what the account holds: with 500
    // shown, 50 landed and 530 held, it counts to 530.
    balance.CountTo(std::min(balance.shown + landed, held));
}

// Does nothing unless KeepForHub was called before. CountTo remembers the account's amounts here,
// so a later RefreshBalances finds them unchanged and does not cut the count short.
void ScreenOverlay::CountUpGoals() {
    if (!keptForHub) return;
    keptForHub.reset();
    softCurrency.CountTo(PlayerManager::SoftCurrency());
    hardCurrency.CountTo(PlayerManager::HardCurrency());
}

void ScreenOverlay::RefreshWildcards() {
    using enum eRarityType;
    for (const auto& [label, rarity] : {std::pair{WildcardRareLabel_Label, Rare},
                                        {WildcardEpicLabel_Label, Epic},
                                        {WildcardLegendaryLabel_Label, Legendary},
                                        {WildcardHeroLabel_Label, Heroic}})
        label->SetText(ToCommaString(PlayerManager::GetWildcardCount(rarity)));
}

// What it takes to leave a level; none at the highest one.
static Ptr<PlayerLevelDef> LevelAfter(uint32_t level) {
    // Level 0, which currentLevel holds before the first snap, is looked up as level 1.
    return DefManager::globalGameDefs->GetPlayerLevelDef(std::max(level, 1u));
}

void ScreenOverlay::TickPlayerLevelBar() {
    // The definitions must be there before the snap below, because LevelAfter dereferences them.
    if (pausePlayerXpBarTick || !DefManager::globalGameDefs) return;
    const PlayerClientData& player = *PlayerManager::playerData;
    if (!setInitialLevelAndXp) ForceSnapLevelAndProgress();
    const auto next = LevelAfter(currentLevel);
    // A lost upgrade may be found when the player has gone on to a match: its level waits for the hub.
    const bool canTell =
        KivUI::IsShowingUI<ScreenLevelUp>() || KivUI::IsShowingUI<PopupLevelUp>() || IsHubFree();
    if (currentLevel < player.level && !canTell) return;
    // The exchange lets the sound and the speed reset happen once per run of levels. When several
    // are gained in a row, the flag stays set between them.
    if (currentLevel < player.level && !std::exchange(handlingLevelUp, true)) {
        KivAudio::PlaySound(eSoundFXType::PlayerLevelFill);
        currentLevelFillV = 0;
    }
    // While the account is ahead, the bar aims at the full requirement of its own level and not at
    // the account's XP, which already belongs to a later level. Without a next definition the
    // target is where the bar stands, so the level is gained in this same tick.
    const float target = !handlingLevelUp ? float(player.xp)
                         : next           ? float(next->xpRequired)
                                          : currentVisualXP;
    currentVisualXP =
        WidgetExtensions::SmoothTo(currentVisualXP, target, currentLevelFillV, LEVEL_FILL_SECONDS);
    // Smoothing only creeps up on its target, so the last bit is closed here.
    if (std::abs(currentVisualXP - target) < XP_ARRIVED) currentVisualXP = target;
    ShowLevelProgress(next);
    if (!handlingLevelUp)
        profileLevel_Label->SetNumber(int(currentLevel));
    else if (RoundToInt(currentVisualXP) >= int(target))
        GainLevel(next);
}

void ScreenOverlay::ShowLevelProgress(const Ptr<PlayerLevelDef>& next) {
    // No definition means a requirement of 0, which shows a full bar and the maxed text.
    const int required = next ? next->xpRequired : 0;
    LevelBarFill_Sprite->SetFillAmount(required > 0 ? Clamp01(currentVisualXP / float(required)) : 1);
    // Text and sound change only with the rounded number: 149.6 of 400 reads 150/400. A previous
    // value of -1 forces the text to be written, but silently.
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
    // Stays true while levels remain. With the bar at 5 and the account at 7, it fills and calls
    // the popup twice.
    handlingLevelUp = currentLevel < PlayerManager::PlayerLevel();
    if (InnerScreenHome::instance) InnerScreenHome::instance->RefreshCrownEnergy();

    // Holds the tick until BeginLevel, so the full bar stays in view and the label keeps the old
    // level.
    pausePlayerXpBarTick = true;
    LevelBarFill_Sprite->SetFillAmount(1);
    SetEnabledTo(LevelBarFill_UILiveEffect, true);
    const PlayerLevelUpContent content{reached, int(currentLevel), [self = Ref(this)] {
                                           if (self) self->BeginLevel();
                                       }};
    // A popup that is already open takes the new content in place instead of a second one being
    // queued.
    if (!KivUI::IsShowingUI<PopupLevelUp>()) return KivUI::Queue<PopupLevelUp>(content);
    PopupLevelUp::instance->SetContent(content);
    PopupLevelUp::instance->LevelUpEffect();
}

void ScreenOverlay::BeginLevel() {
    pausePlayerXpBarTick = false;
    SetEnabledTo(LevelBarFill_UILiveEffect, false);
    // XP counts from zero within each level, so the next fill starts empty.
    currentVisualXP = currentLevelFillV = 0;
    lastVisualXP = -1;
    profileLevel_Label->SetNumber(int(currentLevel));
    GAME::FlashAndPop(profileLevel_Label);
}

// Needs the player data and definitions loaded. Drops any level gain in progress, so levels
// skipped this way get no popup.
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
