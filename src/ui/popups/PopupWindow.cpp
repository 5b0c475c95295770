/*
 * Runs a popup from wiring to closing. Setup ends any old waiting and wires the buttons once,
 * TransInCR saves the overlay and changes it, and TransOutCR gives it back. Questions to the
 * server carry a number from lastQuestion, so an answer counts only for the showing that asked.
 * While inServerRequest is set, taps on the dim and the close action do nothing.
 */
#include "ui/popups/PopupWindow.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

KV_ENUM(ePopupTransition, Slide, Pop, Fade)
KV_RECORD(ClosesPopup, Component)
KV_RECORD(WhileWaiting, Component, hides)
KV_RECORD(PopupWindow, UIBase, transition, showMask, keepsOverlay, closeWithDim, canBeLeft, dimAlpha,
          Dim_Sprite, Dim_KivButton, Window_Transform)

// A button that the popup has wired itself keeps its action.
void PopupWindow::Setup() {
    UIBase::Setup();
    // Named with its class, so an override in a derived popup is not called here.
    PopupWindow::SetWaiting(false);
    ++lastQuestion;   // what an earlier showing has asked does not concern this one
    // Setup can run for several showings, but the wiring below is done once.
    if (std::exchange(isWired, true)) return;
    if (!Dim_KivButton->clickCallback)
        Dim_KivButton->clickCallback = [this] {
            if (closeWithDim && !inServerRequest) OnDimClicked();
        };
    const auto mark = object->GetComponentInChildren<ClosesPopup>(true);
    if (!mark) return;
    markedCloseButton = mark->GetComponent<KivButton>();
    GAME::UseCloseSound(markedCloseButton);
    if (!markedCloseButton->clickCallback) markedCloseButton->clickCallback = CloseClick();
}

std::function<void()> PopupWindow::CloseClick() {
    return [self = Ref(this)] {
        // The overlay's back button may hold this too, so it checks that the popup still exists
        // and has the focus.
        if (self && self->hasFocus && !self->inServerRequest) self->OnCloseClicked();
    };
}

void PopupWindow::SetWaiting(bool waits) {
    isWaiting = waits;
    // A popup that can be left still waits, but its closing stays open to the player.
    inServerRequest = waits && !canBeLeft;
    for (const auto& part : object->GetComponentsInChildren<WhileWaiting>(true))
        SetActiveTo(part, waits != part->hides);
}

// Also a popup that has gone meanwhile ends its waiting, for it may have raised a shield.
bool PopupWindow::EndWaiting(int question) {
    // If question 4 was asked and a new Setup made the number 5, the answer to 4 leaves the new
    // showing untouched.
    if (question != lastQuestion) return false;
    // Read before SetWaiting clears isWaiting, so a second answer to the same question returns
    // false.
    const bool isHere = isWaiting && !IsClosed();
    SetWaiting(false);
    return isHere;
}

std::function<void()> PopupWindow::WhenRefused(int question, std::function<void()> otherwise) {
    return [this, question, otherwise = std::move(otherwise)] {
        const bool isHere = EndWaiting(question);
        // The failure is told even if the popup has gone, but otherwise needs it still waiting.
        if (!otherwise)
            App::TellThatItFailed(this);
        else if (isHere)
            otherwise();
    };
}

void PopupWindow::ShowCloseButton(bool show) { SetActiveTo(markedCloseButton, show); }

void PopupWindow::TakeOverlay() {
    // Must come before the mask is applied, or the popup's own overlay would be saved.
    overlayBefore.Take();
    if (Has(showMask, OverlayElementType::backButton))
        GAME::ShowOverlayBitsAndBack(showMask, CloseClick());
    else
        GAME::ShowOverlayBits(showMask);
}

Routine PopupWindow::TransInCR() {
    if (!keepsOverlay) TakeOverlay();
    // The dim fades alongside, while the routine waits for the window alone.
    GAME::RunCR(FadeInCR(Dim_Sprite, dimAlpha));
    if (transition == ePopupTransition::Slide)
        co_yield MoveInCR(Window_Transform);
    else if (transition == ePopupTransition::Pop)
        co_yield TransPopCR(Window_Transform->GetComponent<Panel>(), true);
    else
        co_yield FadeInCR(panel);
}

// A sliding window passes the overlay's edge: the overlay waits until it has.
Routine PopupWindow::TransOutCR() {
    const bool slides = transition == ePopupTransition::Slide;
    if (!keepsOverlay && !slides) RestoreOverlay();
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    if (slides)
        co_yield MoveOutCR(Window_Transform);
    else if (transition == ePopupTransition::Pop)
        co_yield TransPopCR(Window_Transform->GetComponent<Panel>(), false);
    else
        co_yield FadeOutCR(panel);
    if (!keepsOverlay && slides) RestoreOverlay();
}

void PopupWindow::FindFaults(std::vector<std::string>& faults) const {
    const auto window = transform->Find("Window");
    // Both pop transitions take their Panel from the window.
    if (transition == ePopupTransition::Pop && window && !window->GetComponent<Panel>())
        faults.emplace_back("a window that pops needs a Panel");
}
