/*
 * Sets the overlay's mask and back action aside and puts them back later; without a ScreenOverlay
 * both methods change nothing.
 */
#include "ui/OverlayView.hpp"
#include "hub/ScreenOverlay.hpp"

void OverlayView::Take() {
    if (!ScreenOverlay::instance) return;
    mask = ScreenOverlay::instance->currentMask;
    backAction = ScreenOverlay::instance->currentBackAction;
}

void OverlayView::Restore() {
    if (!ScreenOverlay::instance) return;
    ScreenOverlay::instance->currentBackAction = std::exchange(backAction, nullptr);
    ScreenOverlay::instance->ShowElementBits(mask);
}
