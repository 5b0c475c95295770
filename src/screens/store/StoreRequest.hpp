#pragma once
#include "account/Ask.hpp"
#include "hub/App.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivUI.hpp"

// What the player asks the server for, on a page. `send` is as that of `PopupWindow::AskOnce`. The shield with the
// spinner comes down however it ends, and a failure is told.
template <class Send, class Then>
void AskStore(Send send, Then then, std::function<void()> otherwise = nullptr) {
    ScreenOverlay::instance->ShowPurchasingClickShield(true);
    send(
        [then](auto&&... answer) {
            ScreenOverlay::instance->ShowPurchasingClickShield(false);
            then(answer...);
        },
        [otherwise] {
            ScreenOverlay::instance->ShowPurchasingClickShield(false);
            SafeInvoke(otherwise);
            App::TellThatItFailed(KivUI::GetTopElement());
        });
}
