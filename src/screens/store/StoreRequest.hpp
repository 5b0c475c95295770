#pragma once
#include "account/Ask.hpp"
#include "hub/App.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivUI.hpp"

// What the player asks for. The shield with the spinner comes down however it ends, and a failure is told.
template <class Response, class Request, class F>
void AskStore(const std::string& endpoint, const Ptr<Request>& request, F onSuccess,
              std::function<void()> otherwise = nullptr, std::function<void(Response&)> adjust = nullptr) {
    ScreenOverlay::instance->ShowPurchasingClickShield(true);
    Ask<Response>(
        endpoint, request,
        [onSuccess](Response& answer) {
            ScreenOverlay::instance->ShowPurchasingClickShield(false);
            onSuccess(answer);
        },
        [otherwise] {
            ScreenOverlay::instance->ShowPurchasingClickShield(false);
            SafeInvoke(otherwise);
            App::TellThatItFailed(KivUI::GetTopElement());
        },
        std::move(adjust));
}
