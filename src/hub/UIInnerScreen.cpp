/*
 * Gives the hub's pages their common behaviour: waking once, switching off outside the screen, and
 * dimming the background on the way to the middle. CenteringTo begins a transition and OnCentered
 * ends it.
 */
#include "hub/UIInnerScreen.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "hub/ScreenMain.hpp"
#include "ui/GAME.hpp"

KV_ENUM(eMainSelectionType, None, Events, Team, Home, Store, Social, COUNT)
KV_RECORD(UIInnerScreen, BaseRefs, useDim, dimColorTop, dimColorBottom)

// Of a page: touching the screen with less than the rest counts as outside.
constexpr float OUTER_EDGE = 0.98f;

void UIInnerScreen::Awake() {
    // The flag is set before OnAwake runs, so a call from within it does nothing.
    if (!std::exchange(isAwoken, true)) OnAwake();
}

bool UIInnerScreen::IsVisibleFinal() {
    // A page 1000 wide is tested with half extents of 490, so a neighbour that rests edge to edge
    // does not count as visible.
    const Vec2 size = ScreenMain::instance->PageWorldSize() * OUTER_EDGE;
    return ScreenMain::instance->IsVisible({transform->Position(), {size / 2.0f, 0}});
}

void UIInnerScreen::SetVisibility() {
    isVisible = IsVisibleFinal();
    const bool isSelected = ScreenMain::instance->selectedInnerScreen.Get() == this;
    // A page before its first Init is left as it is, and the selected one is not switched off here
    // even if the test fails.
    if (initialized && (isVisible || !isSelected)) SetActiveTo(object, isVisible);
}

void UIInnerScreen::ShowElementBits() { ShowBitsAndWayHome(OverlayElementType::currencies); }

void UIInnerScreen::ShowBitsAndWayHome(OverlayElementType mask) {
    GAME::ShowOverlayBitsAndBack(mask, [] {
        if (!ScreenMain::IsBusy()) ScreenMain::instance->CenterTo(eMainSelectionType::Home);
    });
}

void UIInnerScreen::CenteringTo() {
    inTransition = true;
    if (useDim)
        ScreenMain::instance->FadeInDim(dimColorTop, dimColorBottom);
    else
        ScreenMain::instance->FadeOutDim();
}

void UIInnerScreen::OnCentered() {
    inTransition = false;
    // Emptied before the call, so the callback can set a new one that is kept.
    if (const auto call = std::exchange(onCentered, nullptr)) call();
}
