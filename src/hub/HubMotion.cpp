/*
 * Answers whether screens are changing or hub pages sliding, from flags kept by the overlay, UI
 * layer and main screen.
 */
#include "hub/HubMotion.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivUI.hpp"

bool ScreensAreChanging() {
    return ScreenOverlay::instance->inScreenTransition || KivUI::TransitionInProgress();
}

bool HubIsMoving() {
    return ScreensAreChanging() || (ScreenMain::instance && ScreenMain::instance->scrollViewIsMoving);
}
