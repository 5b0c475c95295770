/*
 * Decides when something may happen on the hub, in steps of strictness. IsHubFree asks whether
 * anything occupies the player, IsAtRest adds that nothing moves, and the waiting functions hand
 * these tests to routines that run later.
 */
#include "hub/HubState.hpp"
#include "app/Morvane.hpp"
#include "core/RoutineHost.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"

// None stands for whichever page is in view; otherwise the selected page has to match.
bool IsHubFree(eMainSelectionType onPage) {
    return KivUI::IsTopUI<ScreenMain>() && !Morvane::instance->inPopupCrazyLand &&
           !TutorialManager::InAnyTutorial() && !ScreenMain::IsBusy() &&
           !ScreenOverlay::instance->IsShieldUp() &&
           (onPage == eMainSelectionType::None || ScreenMain::instance->selected == onPage);
}

// Also asks the page in view whether its hand is full, which IsHubFree leaves out.
static bool IsAtRest(eMainSelectionType onPage) {
    return IsHubFree(onPage) && ScreenMain::instance->NOT_IN_TRANSITION() &&
           !ScreenMain::instance->selectedInnerScreen->IsHandFull();
}

// The condition says how long to wait, hence the negation.
KeepWaiting UntilHubIsFree(eMainSelectionType onPage) {
    return {[onPage] { return !IsAtRest(onPage); }};
}

void WhenHubIsFree(std::function<void()> code) {
    RoutineHost::RunWhen([] { return IsAtRest(eMainSelectionType::None); },
                         [code = std::move(code)] {
                             code();
                             KivUI::CheckQueue();   // who waits, too, finds open what this has queued
                         });
}

// An empty popup reference fails the first half, so the code then waits for the hub instead.
void WhenFreeOn(const Ref<UIBase>& popup, std::function<void()> code) {
    RoutineHost::RunWhen([popup] { return (popup && popup->hasFocus) || IsAtRest(eMainSelectionType::None); },
                         std::move(code));
}

// Tests only for now and queues nothing, so a refused tap has to be made again.
bool HubTakesTaps() {
    return Morvane::instance->State() == ApplicationState::MainScreen && !HubIsMoving() &&
           !ScreenMain::IsBusy() && !KivUI::IsShowingUI<ScreenLevelUp>();
}

// The main screen may not exist yet, so it is tested before its scrolling is read.
bool HubIsMoving() {
    return ScreenOverlay::instance->inScreenTransition || KivUI::TransitionInProgress() ||
           (ScreenMain::instance && ScreenMain::instance->scrollViewIsMoving);
}

KeepWaiting UntilCalm() { return {HubIsMoving}; }
