/*
 * Starts the routine of a guided flow, ticks its manager, hides the guidance while something else
 * is on top, and numbers progress reports for the server. Start makes the manager the current
 * instance, while OwnCR keeps it alive for the routine. EndOfTutorial clears that state and
 * restores the screens; StaticCleanup stops the routine as well.
 */
#include "tutorial/TutorialManager.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/TutorialRecords.hpp"
#include "core/RoutineHost.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/PopupTutorialDialog.hpp"
#include "tutorial/ScreenTutorial.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

// Only the flow started last can be stopped through this.
static RoutineHandle lastFlow;

// The manager looks unused, but as a parameter it lives in the routine's frame. The flow can thus
// finish its steps after EndOfTutorial has let go of _instance.
static Routine OwnCR([[maybe_unused]] std::shared_ptr<TutorialManager> manager, Routine flow) {
    co_yield flow;
}

void TutorialManager::Start(std::shared_ptr<TutorialManager> manager, Routine flow) {
    _instance = manager;
    lastFlow = GAME::RunCR(OwnCR(std::move(manager), std::move(flow)));
}

// A message must be answered, and a chest is the player's to open.
bool TutorialManager::IsInterrupted() const {
    return !KivUI::IsTopUI<ScreenMain>() && !KivUI::IsTopUI<ScreenTutorial>();
}

void TutorialManager::Tick(float dt) {
    const bool runs = _instance && InAnyTutorial();
    if (runs) _instance->TickFlow(dt);
    // The tutorial's own dialog is no interruption, whatever the flow would answer. With no flow
    // running this is false, so guidance stays allowed.
    const bool isInterrupted = runs && KivUI::GetTopElement() && !KivUI::IsTopUI<PopupTutorialDialog>() &&
                               _instance->IsInterrupted();
    if (ScreenOverlay::instance) ScreenOverlay::instance->ShowGuidance(!isInterrupted);
}

void TutorialManager::EndOfTutorial() {
    // Scrolling returns to what the tuning says, which need not be on.
    if (ScreenMain::instance) ScreenMain::instance->EnableScrolling(GameDefinition().useInnerScreenScrolling);
    if (ScreenOverlay::instance) {
        ScreenOverlay::instance->EnableTutorialClickShield(false);
        ScreenOverlay::instance->ShowTutorialSettingsButton(false);
    }
    _activeTutorial = TutorialType::None;
    _instance = nullptr;
}

void TutorialManager::StaticCleanup() {
    // Stopped before its manager is let go. The screens are not touched here.
    GAME::StopCR(lastFlow);
    skippedTutorial = false;
    _activeTutorial = TutorialType::None;
    _instance = nullptr;
}

void TutorialManager::UpdateScriptedBattleStep(const std::string&) {
    // Without an id the counter stands still too, so no numbers are used up.
    if (_tutorialTrackingId == -1) return;
    const auto request = Ptr<UpdateTutorialRequest>::Make();
    request->id = _tutorialTrackingId;
    request->step = ++_currentStep;
    KivApiServer::SendRequest("player/updateTutorial", request, {});
}

void TutorialManager::LogFinishedScriptedTutorial() {
    KivApiServer::SendRequest("player/completedTutorial", Ptr<AuthenticatedServerRequest>::Make(), {});
}

void TutorialManager::LogFtueStep(const std::string& desc) {
    if (!InNewFTUE()) return;
    const auto request = Ptr<LogFtueStepRequest>::Make();
    request->step = ++_logFtueStep;
    request->desc = desc;
    KivApiServer::SendRequest("player/logFtueStep", request, {});
}

void TutorialManager::LogFtueBattleAction(const std::string& desc) {
    // The battles count from 0 but are reported from 1: number 0 gives "Tutorial Battle 1".
    LogFtueStep("Tutorial Battle " + std::to_string(ftueBattleNumber + 1) + " " + desc);
}
