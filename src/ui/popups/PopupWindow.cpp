#include "ui/popups/PopupWindow.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"

KV_RECORD(PopupWindow, UIBase, Dim_Sprite, Window_Transform)

Routine PopupWindow::TransInCR() {
    if (ScreenOverlay::instance) previousMask = ScreenOverlay::instance->currentMask;
    GAME::ShowOverlayBits(OverlayElementType::None);
    GAME::RunCR(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    co_yield MoveInCR(Window_Transform);
}

Routine PopupWindow::TransOutCR() {
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    co_yield MoveOutCR(Window_Transform);
    GAME::ShowOverlayBits(previousMask);
}
