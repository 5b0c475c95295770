/*
 * Leads a new player through battles, chests and a closing dialog, by the step kept in the
 * account. One loop reads the step, runs the matching phase to its end and reads again, so a phase
 * that leaves the step unchanged comes back. Phases hold a click shield while they wait for
 * screens and presses, and the battle phase lifts it for the fight. Beside the loop, a tick drives
 * the hints on the battle's buttons and the pointer that shows an idle hero whom to fight.
 */
#include "account/FirstDecks.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "hub/App.hpp"
#include "hub/ClickShield.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/Pointing.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/popups/PopupDialogue.hpp"

// By the account's step: the reports of each phase count on from this number, also when it is repeated.
constexpr int FIRST_LOG_STEP[] = {5, 16, 19, 26, 29, 38, 41};
constexpr int CLOSING_STEP = 6;
constexpr float CHEST_EFFECT_DELAY = 1;   // seconds

// A new player's three battles, each followed by its chest. Only the server's answers move the account's step on: a phase
// that has failed runs again.
class FirstTimeFlow : public TutorialManager {
public:
    Routine NewFTUE_CR();

private:
    Routine IntroCR();
    Routine WaitForBattleCR(int battleNumber, int startingLogStep);
    Routine UpdateArenaComponentCR();
    Routine OpenCompletedChestCR(int chestNumber, int startingLogStep);
    Routine ClosingCR();
    void TickNewFTUE(float dt);
    void TickFlow(float dt) override { TickNewFTUE(dt); }

    // Static, so a flow that is started anew does not repeat the dialog while the program runs.
    static inline bool _shownIntroDialog = false;
    float _currentFtueHeroTapTimer = 0;   // seconds for which the hero has had nobody to fight
};

static KeepWaiting UntilOnHub() {
    return {[] { return !KivUI::IsTopUI<ScreenMain>() || HubIsMoving(); }};
}

// Empty when no chest is full, which the chest phase uses to go on waiting.
static Ref<CmpChestSlot> FirstFullSlot() {
    for (const auto& slot : InnerScreenHome::instance->chestSlots)
        if (slot->chest && slot->chest->IsFull()) return slot;
    return {};
}

// Without it the finger would only come back to the same place.
static Routine TellOfFailureCR() {
    App::QueuePopupDialogue({.title = KivLoc::GetText("ui_initial_connection_error_title"),
                             .message = KivLoc::GetText("ui_initial_connection_error_message")});
    return WhileShownCR<PopupDialogue>();
}

static void SetTutorialTipData(int battleNumber) {
    const auto& all = DefManager::globalGameDefs->tutorialBattleTips;
    const auto tips = std::ranges::find(all, battleNumber, &TutorialBattleTips::battleNumber);
    // A battle without an entry leaves the buttons as they are.
    if (tips == all.end()) return;
    for (const auto& card : ScreenGame::instance->cardButtons) card->SetFtueTipData(*tips);
    for (const auto& ability : ScreenGame::instance->abilityButtons)
        ability->SetFtueTipData(*tips, battleNumber);
}

static bool IsAlive(const Ref<UnitAvatar>& unit) { return unit && !unit->dead; }

// True when the own hero lives, at least one living enemy is there and none of them is marked as
// the own team's target.
static bool NeedsTarget(const Game& game) {
    if (game.IsGameOver() || !IsAlive(game.currentRuvududoAvatar)) return false;
    bool hasEnemy = false;
    for (const auto& unit : game.currentUnits) {
        if (unit->dead || unit->ourUnit) continue;
        // The marks go by team number, not by own and opposing side, so the own number picks which
        // one to read.
        if (game.OurTeamId() == 0 ? unit->isTeam0Target : unit->isTeam1Target) return false;
        hasEnemy = true;
    }
    return hasEnemy;
}

// Over their hero, else over a troop, else over their castle.
static void PlaceHeroPointer(Transform& pointer, const Game& game) {
    const auto over = [&](const UnitAvatar& unit, Vec3 offset) {
        // The offset is added after the conversion, so it is in interface units and does not
        // change with the unit's place in the world.
        pointer.SetPosition({Vec2(KivUICoordinates::WorldToUI(unit.Position()) + offset), 0});
    };
    const GameDef& tuning = GameDefinition();
    if (IsAlive(game.opponentRuvududoAvatar))
        return over(*game.opponentRuvududoAvatar, tuning.ftueHeroPointerOffset);
    for (const auto& troop : game.currentOpponentTeamfighters)
        if (!troop->dead) return over(*troop, tuning.ftueTroopPointerOffset);
    // If nothing of the opponent is alive, the pointer stays where it was.
    if (IsAlive(game.opponentEngineAvatar)) over(*game.opponentEngineAvatar, tuning.ftueEnginePointerOffset);
}

void TutorialManager::StartNewFTUE() {
    if (InAnyTutorial()) return;
    const auto flow = std::make_shared<FirstTimeFlow>();
    // The routine uses the flow's members until it ends, so the flow must live at least as long
    // and is handed over with it.
    Start(flow, flow->NewFTUE_CR());
}

Routine FirstTimeFlow::NewFTUE_CR() {
    _activeTutorial = TutorialType::NewFTUE;
    // Read anew in each round, since the step changes while a phase waits. A step below 0 or above
    // the closing one ends the loop.
    for (int step; (step = PlayerManager::playerData->newFtueStep) >= 0 && step <= CLOSING_STEP;) {
        // Returns rather than looping, because ClosingCR does not move the step on and would run
        // again. It clears the active tutorial itself.
        if (step == CLOSING_STEP) {
            co_yield ClosingCR();
            co_return;
        }
        if (step == 0) co_yield IntroCR();
        // Even steps are battles counted from 0, odd ones chests counted from 1: step 2 is battle
        // 1, and step 3 is chest 2, which follows it.
        if (step % 2 == 0)
            co_yield WaitForBattleCR(step / 2, FIRST_LOG_STEP[step]);
        else
            co_yield OpenCompletedChestCR(step / 2 + 1, FIRST_LOG_STEP[step]);
    }
    _activeTutorial = TutorialType::None;
}

Routine FirstTimeFlow::IntroCR() {
    const ClickShield shield;
    co_yield UntilOnHub();
    // Marked before the dialog opens. When the first battle is repeated, the intro ends here
    // without a word or a report.
    if (std::exchange(_shownIntroDialog, true)) co_return;
    // The intro makes a single report, so it starts one below the battle phase that follows: 4,
    // then 5.
    _logFtueStep = FIRST_LOG_STEP[0] - 1;
    LogFtueStep("Dialog 1 shown");
    co_yield SayCR("new_ftue_dialog_1", eSoundFXType::ArenaMaster_Dialog_1);
}

Routine FirstTimeFlow::WaitForBattleCR(int battleNumber, int startingLogStep) {
    const std::string battle = "Battle " + std::to_string(battleNumber + 1);
    ftueBattleNumber = battleNumber;
    // Optional, so that it can be lifted for the battle and put back afterwards within the same
    // routine.
    std::optional<ClickShield> shield(std::in_place);
    co_yield UntilOnHub();
    ScreenMain::ShowMainHudElements();
    ScreenOverlay::instance->ShowTutorialSettingsButton(true);
    _logFtueStep = startingLogStep;
    LogFtueStep("Waiting for " + battle + " Play clicked");
    co_yield PressPlayCR(true);
    LogFtueStep("Play clicked for " + battle);
    ScreenOverlay::instance->ShowTutorialSettingsButton(false);
    co_yield WhileShownCR<PopupVersus>();
    if (!ScreenGame::instance) co_return;   // no match came about, and a message says so

    shield.reset();
    // Has to wait until the battle's screen exists, as it goes through that screen's buttons.
    SetTutorialTipData(battleNumber);
    co_yield WhileShownCR<ScreenGame>();
    // Back in place before the hub is awaited, so that it covers the way there and the chest and
    // arena effects.
    shield.emplace();
    co_yield UntilOnHub();
    InnerScreenHome::instance->UpdateChests(CHEST_EFFECT_DELAY, false);
    ScreenOverlay::instance->CountUpGoals();
    co_yield UpdateArenaComponentCR();
    co_yield InnerScreenHome::instance->WaitForChestsCR();
    ftueBattleNumber = -1;
}

Routine FirstTimeFlow::UpdateArenaComponentCR() {
    // Kept from before the check, so that both reports are made or neither, even if the check
    // changes the flag.
    const bool isNewArena = PlayerManager::persistentDeviceData->showUnlockedTier;
    if (isNewArena) LogFtueStep("Starting arena unlock sequence");
    co_yield CheckForArenaUnlockCR();
    if (isNewArena) LogFtueStep("Arena unlock sequence done");
}

Routine FirstTimeFlow::OpenCompletedChestCR(int chestNumber, int startingLogStep) {
    const std::string number = std::to_string(chestNumber);
    // Remembered from before the press, to tell afterwards whether the step has moved.
    const int step = PlayerManager::playerData->newFtueStep;
    const ClickShield shield;
    co_yield UntilOnHub();
    InnerScreenHome::instance->UpdateChests(CHEST_EFFECT_DELAY, false);
    co_yield InnerScreenHome::instance->WaitForChestsCR();
    _logFtueStep = startingLogStep;
    ScreenOverlay::instance->ShowTutorialSettingsButton(true);
    while (!FirstFullSlot()) co_yield NextFrame{};

    LogFtueStep("Waiting to click chest " + number);
    co_yield PointAndPressCR(FirstFullSlot()->CollectButtonBg_KivButton);
    LogFtueStep("Opened Chest " + number);
    ScreenOverlay::instance->ShowTutorialSettingsButton(false);
    // Lets at least one frame pass before asking, so that a call set off by the press has time to
    // begin.
    do co_yield NextFrame{};
    while (InnerScreenHome::InNetworkCall());
    // An unchanged step means that the chest was not opened. After the message the loop runs this
    // phase again with the same chest.
    if (PlayerManager::playerData->newFtueStep == step) {
        co_yield TellOfFailureCR();
        co_return;
    }
    // Comes after the check, so the deck is chosen by the new step and not by the one before the
    // chest.
    EquipFirstDeck(PlayerManager::teams.GetList(), PlayerManager::playerData->newFtueStep);
    PlayerDataMediator::RememberTeams();
    co_yield WhileShownCR<ScreenChestUnlock>();
    LogFtueStep("Chest " + number + " Opening Sequence Done");
    co_yield UntilCalm();
}

Routine FirstTimeFlow::ClosingCR() {
    {
        // The inner block ends the shield before the menus are refreshed.
        const ClickShield shield;
        co_yield UntilOnHub();
        _logFtueStep = FIRST_LOG_STEP[CLOSING_STEP];
        LogFtueStep("End dialog shown");
        co_yield SayCR("tutorial_dialog_8", eSoundFXType::ArenaMaster_Dialog_9, false);
        LogFtueStep("End dialog closed");
    }
    // Cleared before the refreshes, so that whatever they derive from it no longer finds a
    // tutorial.
    _activeTutorial = TutorialType::None;
    ScreenMain::ShowMainHudElements();
    ScreenMain::instance->RefreshNavButtons();
    InnerScreenHome::instance->RefreshChests(0);
}

void FirstTimeFlow::TickNewFTUE(float dt) {
    const Game* game = Game::Running();
    if (!ScreenGame::instance || !game) return;
    for (const auto& card : ScreenGame::instance->cardButtons) card->TickFtue(dt);
    for (const auto& ability : ScreenGame::instance->abilityButtons) ability->TickFtue(dt);

    // NeedsTarget must come first: it is false without a living hero, and only then may the avatar
    // be asked for its animation.
    const bool isIdle =
        NeedsTarget(*game) && game->currentRuvududoAvatar->CurrentAnimation() != eRiridArivationType::Attack;
    // One frame with a target or an attack starts the count over, so only an unbroken pause brings
    // up the pointer.
    _currentFtueHeroTapTimer = isIdle ? _currentFtueHeroTapTimer + dt : 0;
    const auto& pointer = BattleOverlay::instance->FtueHeroPointer_Transform;
    // Idleness is tested as well as the time, since with a limit of 0 the reset timer alone would
    // show the pointer during a fight.
    SetActiveTo(pointer, isIdle && _currentFtueHeroTapTimer >= DefManager::globalGameDefs->ftueHeroTapTimer);
    // Placed on each of these ticks, also while hidden, so that it follows moving units and
    // appears in the right place.
    PlaceHeroPointer(*pointer, *game);
}
