/*
 * Keeps one tab of the hub in step with whether its page is open, and turns a tap into a move to
 * that page. A tap ends in ScreenMain::CenterTo; the tab itself is marked when the hub calls
 * Select. Whether the lock object is active doubles as the memory of the last known state, which
 * RefreshLock compares with IsOpen. MoveCR slides the tab in and out, and the flags it sets make
 * Tick refuse taps meanwhile.
 */
#include "hub/MainNavigationButton.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"

constexpr float TRANSITION_TIME = 0.1f;
constexpr float HIDDEN_Y = -500;

// The button has to stand in its shown place when this runs, since showingPos is read from it.
// hiddenPos takes its x from showingPos and so relies on being declared after it. The click
// callback keeps `this`, so the object must stay at one address.
MainNavigationButton::MainNavigationButton(const Ref<KivButton>& button, const Ref<SceneObject>& lock,
                                           eMainSelectionType type)
    : type(type), button(button), lock(lock), showingPos(button->transform->LocalPosition()),
      hiddenPos(showingPos.x, HIDDEN_Y, 0) {
    button->playSoundDirectFromCode = true;
    button->clickCallback = [this] { Click(); };
    ShowLock(!IsOpen());
}

bool MainNavigationButton::IsOpen() const {
    switch (type) {
    case eMainSelectionType::Store: return PlayerManager::ShopAvailable();
    case eMainSelectionType::Events: return PlayerManager::SeasonsAvailable();
    case eMainSelectionType::Social: return PlayerManager::SocialAvailable();
    case eMainSelectionType::Team: return !PlayerManager::InTrainingArena();
    default: return true;
    }
}

void MainNavigationButton::ShowLock(bool locked) {
    SetActiveTo(lock, locked);
    // While the hub is made, the button does not know its widget yet.
    button->GetComponent<Widget>()->SetColor(locked ? Colors::DISABLED_COLOR : Colors::NORMAL_COLOR);
}

void MainNavigationButton::RefreshLock() {
    if (!IsOpen()) return ShowLock(true);
    // An inactive lock means that the opening has been shown before, so it is not played again.
    if (!lock->IsActive()) return;
    // For Events a lesson takes the place of the shake, and the lock is not touched here.
    if (type == eMainSelectionType::Events) return TutorialManager::StartSeasonsFlow();
    ShakeLockAway();
}

RoutineHandle MainNavigationButton::ShakeLockAway() {
    const GameDef& look = GameDefinition();
    return GAME::ShakeAndDisable(lock->transform, {.args = &look.onUnlockShake,
                                                   .onFinishedParticleEffect = &look.whiteExplosion,
                                                   .onFinishSound = eSoundFXType::PlayerLevelupExplosion,
                                                   .onFinished = [this] {
                                                       // The lock goes first: RefreshNotifFlags shows the
                                                       // mark on the Store tab and the note on Events only
                                                       // while their locks are inactive.
                                                       ShowLock(false);
                                                       ScreenMain::instance->RefreshNotifFlags();
                                                   }});
}

void MainNavigationButton::Click() {
    if (TutorialManager::InScriptedBattle()) return;
    if (!IsOpen()) {
        const ArenaDataFile& arenas = *DefManager::arenaDefs;
        switch (type) {
        case eMainSelectionType::Store: return ShowLocked(KivLoc::GetText("ui_shop_unlock_at"));
        case eMainSelectionType::Events:
            return ShowLocked(arenas.TextWithArena("ui_seasons_unlock_at", PlayerManager::SeasonsTier()));
        case eMainSelectionType::Social:
            return ShowLocked(arenas.TextWithArena("ui_social_unlock_at", PlayerManager::SocialTier()));
        // Of the four tabs only Team gets here, which is closed during the training arena.
        default: return ShowLocked(KivLoc::GetText("arena_unlocks_after_training"));
        }
    }
    // A lesson, which presses the tabs itself, may be a step of the chain.
    if ((Morvane::instance->inPopupCrazyLand && !TutorialManager::InAnyTutorial()) || ScreenMain::IsBusy())
        return;
    ScreenMain::instance->CenterTo(type);
}

void MainNavigationButton::ShowLocked(const std::string& text) {
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    const Bounds box = button->widget->WorldBounds();
    ScreenOverlay::instance->ShowScrollingText(text, {box.center.x, box.Max().y, 0});
    GAME::Shake(lock->transform, GameDefinition().lockedShake);
}

void MainNavigationButton::Select(bool select) {
    // The exchange runs only when `select` is true. A second Select(true) in a row thus neither
    // highlights nor sounds again, until a Select(false) has come between.
    if (select && !std::exchange(selected, select)) {
        button->TryHighlight(WidgetEffects::ClickHighlightArgs, true);
        button->PlayButtonSound();
    }
    selected = select;
}

void MainNavigationButton::Tick() {
    const auto& hub = ScreenMain::instance;
    button->EnableButton(!inTransition && !hidden && !hub->scrollViewIsMoving && !hub->IsRowMoving());
}

void MainNavigationButton::Hide() {
    hidden = true;
    button->transform->SetLocalPosition(hiddenPos);
}

// Not a coroutine itself: both flags change when it is called, before the first frame of the move.
// Only the callback at the end clears inTransition, so the routine has to run through or Tick
// keeps the button disabled.
Routine MainNavigationButton::MoveCR(Vec3 from, Vec3 to, bool in) {
    inTransition = true;
    hidden = !in;
    const auto& curves = KivUI::curves();
    return KivCR::Move(button->transform, from, to, TRANSITION_TIME, in ? curves.transIn : curves.transOut,
                       false, 0, [this] { inTransition = false; });
}
Routine MainNavigationButton::ShowCR() { return MoveCR(hiddenPos, showingPos, true); }
// Starts from where the button is now, so hiding it halfway through its entry makes no jump.
Routine MainNavigationButton::HideCR() {
    return MoveCR(button->transform->LocalPosition(), hiddenPos, false);
}
