/*
 * Decides which hints the player sees in a battle, and handles emote muting and the warning for a
 * poor connection. TryShowingInGameTips first renews hasUltimateReady, then either hands over to
 * CheckFtueTips or feeds each tip's condition to its timer and spawns what falls due. CanHideTip
 * is the other half: asked about a tip, it answers whether the reason for it has passed.
 * TryShowConnectionWarning fades a widget and freezes the screen while the connection is bad, and
 * ClearFreezeTexture undoes the freeze.
 */
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/Morvane.hpp"
#include "battle/BattleHud.hpp"
#include "battle/CmpTip.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/ui/Widget.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UIBase.hpp"
#include "ui/WidgetExtensions.hpp"

constexpr float NEARLY_DOWN = 0.1f;                     // of a castle's health: nobody needs telling any more
constexpr int UNDER_ALL = -10000, OVER_BUTTONS = 999;   // depths of tips
constexpr float FTUE_TIP_SECONDS = 2;
constexpr float WARNING_SMOOTHING = 0.3f;   // seconds

static bool IsAlive(const Ref<UnitAvatar>& unit) { return unit && !unit->dead; }

// Who aims a spell is about to spend it.
static bool HoardsMana(const Game& game) {
    return game.myPlayerData.mana >= game.myPlayerData.maxMana && game.usingTargettedSpellButtonIndex < 0;
}

void Game::TryShowingInGameTips(float dt) {
    hasUltimateReady = myPlayerData.HasUltimateReadyToUse();
    if (TutorialManager::InNewFTUE()) return CheckFtueTips(dt);
    InGameTipConfig& tips = GameDefinition().inGameTips;
    if (!tips.show || !KivUI::uiOverlay) return;
    const Ref<Transform>& parent = KivUI::uiOverlay->transform;
    // The timer gets its dt only while the tip is not on screen and the trophy check passes, as
    // the tests run from left to right.
    const auto isDue = [&](TipContent& tip, bool holds) {
        return !CmpTip::ShowingTip(tip) && CmpTip::TipPassesTrophyCheck(tip, playerTrophyCount) &&
               tip.TickShow(dt, holds);
    };
    const auto at = [this](const Ref<UnitAvatar>& unit) {
        return CmpTip::Options{.follow = unit->transform, .rightFacing = preferLeftSide, .depth = UNDER_ALL};
    };
    const auto& hero = currentRuvududoAvatar;
    const auto& castle = opponentEngineAvatar;
    const bool noTroops = currentOpponentTeamfighters.empty();

    // A hero not yet seen is no fallen hero: the avatar must exist and be dead. The attack tip's
    // timer moves only in frames where all of this holds.
    const bool wayIsFree = noTroops && opponentRuvududoAvatar && opponentRuvududoAvatar->dead;
    if (castle && castle->healthPercent > NEARLY_DOWN && !castle->useHighlight && wayIsFree &&
        isDue(tips.attack, true))
        CmpTip::Spawn(parent, tips.attack, at(castle));
    if (IsAlive(currentEngineAvatar) && isDue(tips.fullMana, HoardsMana(*this)))
        if (const auto place = BattleHud::ManaPlace())
            CmpTip::Spawn(parent, tips.fullMana,
                          {.place = *place, .rightFacing = false, .depth = OVER_BUTTONS});
    if (isDue(tips.abilityReady, myPlayerData.HasAbilityReadyToUse()))
        if (const auto place = BattleHud::ReadyAbilityPlace())
            CmpTip::Spawn(parent, tips.abilityReady, {.place = *place, .depth = OVER_BUTTONS});
    if (IsAlive(hero) && isDue(tips.selectTarget, !touch.HasChosen() && noTroops))
        CmpTip::Spawn(parent, tips.selectTarget, at(hero));
    if (IsAlive(hero) && isDue(tips.ultReady, hasUltimateReady)) {
        CmpTip::Options options = at(hero);
        options.labelColor = options.bgColor = KivUI::Styles().GetLabelColor(eLabelColorType::DarkOrange);
        CmpTip::Spawn(parent, tips.ultReady, options);
    }
    // This tip follows the hero's transform, so it is ended as soon as the hero is gone.
    if (!IsAlive(hero) && CmpTip::ShowingTip(tips.ultReady)) CmpTip::KillTip(tips.ultReady);
}

void Game::CheckFtueTips(float dt) {
    const auto tell = [](std::string text) {
        BattleOverlay::instance->QueueBattleTip({std::move(text), FTUE_TIP_SECONDS});
    };
    if (!ftueShownMoveTip && currentRuvududoAvatar && currentRuvududoAvatar->place.velocity == Vec3(0)) {
        // Walking only halts the count; SendHero sets it to 0. With a timer of 5, three idle
        // seconds followed by an order call for five more.
        ftueStoodFor += dt;
        ftueShownMoveTip = ftueStoodFor >= DefManager::globalGameDefs->ftueMoveTipTimer;
        if (ftueShownMoveTip) tell(KivLoc::GetTextPT("new_ftue_move_tip"));
    }
    // Goes on only when the number has changed, so a tip is not repeated every frame. A jump from
    // 0 to 2 between two calls tells the second tip alone.
    if (std::exchange(previousFtueKillNumber, ftueKillNumber) == ftueKillNumber) return;
    if (ftueKillNumber == 1) tell(KivLoc::GetText("new_ftue_first_kill_tip"));
    if (ftueKillNumber == 2) tell(KivLoc::GetText("new_ftue_second_kill_tip"));
}

bool Game::CanHideTip(const CmpTip& tip) const {
    const InGameTipConfig& tips = GameDefinition().inGameTips;
    const bool heroIsAway = !IsAlive(currentRuvududoAvatar);
    // New troops do not hide this tip, although they would have kept it from starting.
    if (tip.Is(tips.attack))
        return !opponentEngineAvatar || opponentEngineAvatar->useHighlight || IsAlive(opponentRuvududoAvatar);
    if (tip.Is(tips.fullMana)) return !HoardsMana(*this) || !IsAlive(currentEngineAvatar);
    if (tip.Is(tips.abilityReady)) return usedAbility || heroIsAway;
    if (tip.Is(tips.selectTarget))
        return !currentOpponentTeamfighters.empty() || heroIsAway || touch.HasChosen();
    // A tip that matches none of the five ends here with false.
    return tip.Is(tips.ultReady) && (!hasUltimateReady || heroIsAway);
}

void Game::ToggleEmoteMute() {
    if (BattleHud::ShowsTutorialTips()) return;
    emotesEnabled = !emotesEnabled;
    BattleHud::ShowMuted(!emotesEnabled);
}

bool Game::TryShowConnectionWarning(const Ref<Widget>& warning, float& alphaVelocity, bool canShow) {
    if (!warning) return false;
    const auto& road = Morvane::serverConnection;
    const GameDef& tuning = GameDefinition();
    const bool hasPeer = road && road->HasPeer();
    // hasPeer comes first, for road may be null. A ping equal to the limit already warns, while
    // packet loss has to exceed its limit.
    const bool shows =
        hasPeer && canShow &&
        (int(road->RoundTripMs()) >= tuning.warningPing || road->PacketLoss() > tuning.warningPacketLoss);
    // Stays active while there is a peer, so that the alpha can fade out; without one the widget
    // vanishes at once. The caller has to keep alphaVelocity between frames, as the smoothing goes
    // on from it.
    SetActiveTo(warning, hasPeer);
    warning->SetAlpha(hasPeer ? WidgetExtensions::SmoothTo(warning->Alpha(), shows ? 1 : 0, alphaVelocity,
                                                           WARNING_SMOOTHING)
                              : 0);
    // The texture doubles as the flag for a freeze: a new one is asked for only while there is
    // none, and clearing happens only while there is one.
    if (shows && !Morvane::screenFreezeTexture) Morvane::SetScreenFreeze();
    if (!shows && Morvane::screenFreezeTexture) ClearFreezeTexture();
    return shows;
}

void Game::ClearFreezeTexture() {
    Morvane::screenFreezeTexture = nullptr;
    if (BattleOverlay::instance) BattleOverlay::instance->ShowFreezeTexture(nullptr);
    KivAudio::TransitionToMain();
    if (Morvane::localSettings) Morvane::localSettings->ApplySettings();   // as loud as the player likes
}
