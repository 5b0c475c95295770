#pragma once
#include "account/Ask.hpp"
#include "hub/ScreenOverlay.hpp"

// A request behind the shield with the spinner, which comes down however it ends.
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
        },
        std::move(adjust));
}
