/*
 * Runs a guided flow across the pages of the hub. LeadCR raises the click shield, plays the steps
 * it is given, ends the tutorial and lets the main screen catch up if it is on top. The steps are
 * made of TellCR, TapCR and TapTabCR, which hold back while MustWait is true. TapCR and TickFlow
 * share findNext and pointedAt, so the hand can be withdrawn in the middle of a wait. Once GiveUp
 * has set isStranded, TellCR and TapCR return without acting and the flow runs to its end.
 */
#include "tutorial/HubFlow.hpp"
#include "core/KivLogger.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "screens/team/PopupCardDetails.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tutorial/Pointing.hpp"
#include "ui/KivButton.hpp"

constexpr float CONTROL_TIMEOUT = 5;   // seconds until a control counts as missing

static bool IsShown(const Ref<KivButton>& button) { return button && button->object->IsActiveInHierarchy(); }

Routine HubFlow::LeadCR(TutorialType type, Routine steps) {
    _activeTutorial = type;
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    ScreenOverlay::instance->ShowTutorialSettingsButton(true);
    ScreenOverlay::instance->CountUpGoals();   // the player may pay for something now
    co_yield steps;
    EndOfTutorial();
    if (!KivUI::IsTopUI<ScreenMain>()) co_return;
    ScreenMain::ShowMainHudElements();
    if (ScreenMain::instance->selected == eMainSelectionType::Home) ScreenMain::ShowNavButtons(true);
    ScreenMain::instance->selectedInnerScreen->OnCentered();   // what a page tells on arrival has waited
}

bool HubFlow::IsInterrupted() const {
    // While a control is being sought, its place decides: a popup that holds the control does not
    // interrupt, but one that opened over it does.
    if (const auto next = findNext ? findNext() : Ref<KivButton>())
        return !next->transform->IsBelow(*KivUI::GetTopElement()->transform);
    return TutorialManager::IsInterrupted() && !KivUI::IsTopUI<PopupCardDetails>() &&
           !KivUI::IsTopUI<ScreenLevelUp>();
}

bool HubFlow::MustWait() const {
    // The top element is tested first because IsInterrupted dereferences it as soon as findNext
    // yields a button.
    return !KivUI::GetTopElement() || IsInterrupted() || ScreenMain::instance->IN_TRANSITION();
}

// The player may have gone elsewhere through what opened above the lesson.
void HubFlow::GiveUp(const char* what) {
    if (!std::exchange(isStranded, true))
        KivLogger::LogWarning("A guided flow cannot find {0}: it ends here", what);
}

Routine HubFlow::WaitForCR(const char* what, std::function<bool()> isThere) {
    // Time under a popup or a transition adds 0, so the five seconds count only while the control
    // could really be reached.
    for (float waited = 0; !isThere(); waited += MustWait() ? 0 : RoutineHost::dt) {
        if (waited > CONTROL_TIMEOUT) co_return GiveUp(what);
        co_yield NextFrame{};
    }
}

Routine HubFlow::TellCR(const char* token, eSoundFXType voice, bool forceShow) {
    while (!isStranded && MustWait()) co_yield NextFrame{};
    if (isStranded) co_return;
    const std::vector<DialogData> line{{token, voice, {}}};
    co_yield WaitForDialogCR(line, true, forceShow);
}

// The hand leaves what has gone, for the player may have come to another page meanwhile.
void HubFlow::TickFlow(float) {
    // findNext is callable whenever pointedAt is set, because TapCR empties pointedAt before it
    // clears findNext. Keep that order.
    if (!pointedAt || MustWait() || (IsShown(*pointedAt) && *pointedAt == findNext())) return;
    pointedAt.reset();
    ScreenOverlay::instance->TappedArea();
}

Routine HubFlow::ReachCR(const char* what) {
    return WaitForCR(what, [this] { return !MustWait() && IsShown(findNext()); });
}

Routine HubFlow::TapCR(const char* what, std::function<Ref<KivButton>()> find, bool press) {
    if (isStranded) co_return;
    co_yield UntilCalm();
    findNext = std::move(find);
    // If TickFlow emptied pointedAt during the pointing, the loop searches and points again. If it
    // is still set, the tap counted.
    while (!isStranded && !pointedAt) {
        co_yield ReachCR(what);
        if (isStranded) break;
        pointedAt = findNext();
        co_yield PointAtCR(*pointedAt);
    }
    pointedAt.reset();
    if (!isStranded) co_yield ReachCR(what);
    // The control is looked up afresh, since the page may have replaced it after the tap.
    const Ref<KivButton> button = isStranded ? Ref<KivButton>() : findNext();
    findNext = nullptr;
    if (press && button) button->RunButtonCode();
}

Routine HubFlow::TapTabCR(eMainSelectionType page) {
    ScreenMain::instance->EnableScrolling(false);
    ScreenMain::instance->GetNavButton(page)->RefreshLock();
    co_yield TapCR("a page's tab", [page] { return ScreenMain::instance->GetNavButton(page)->button; });
    if (ScreenMain::instance->selected != page) GiveUp("the page of a tab");
    // A frame passes before the first test, so the flow never goes on in the very frame of the
    // press.
    do co_yield NextFrame{};
    while (ScreenMain::instance->scrollViewIsMoving);
}
