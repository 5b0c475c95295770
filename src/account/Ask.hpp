#pragma once
#include "account/KivApiServer.hpp"
#include "account/TakeAnswer.hpp"
#include "core/CallbackExtensions.hpp"

// A successful answer is in the account before `heard` gets it; refusals are heard, too. What was not carried out has
// `ended`. `adjust` sees a successful answer first: for what it does not tell by itself.
template <class Response, class Request>
void AskForAnswer(const std::string& endpoint, const Ptr<Request>& request,
                  std::function<void(Response&)> heard, std::function<void()> ended,
                  std::function<void(Response&)> adjust = nullptr) {
    const auto take = [heard = std::move(heard), adjust = std::move(adjust)](Response& answer) {
        if (answer.success) {
            SafeInvoke(adjust, answer);
            TakeAnswer(&answer, TypeOf<Response>());
        }
        SafeInvoke(heard, answer);
    };
    KivApiServer::SendRequest<Response>(endpoint, request, take, std::move(ended));
}

// The same where every other end than a success is `otherwise`.
template <class Response, class Request>
void Ask(const std::string& endpoint, const Ptr<Request>& request, std::function<void(Response&)> then,
         std::function<void()> otherwise, std::function<void(Response&)> adjust = nullptr) {
    AskForAnswer<Response>(
        endpoint, request,
        [=](Response& answer) { answer.success ? SafeInvoke(then, answer) : SafeInvoke(otherwise); },
        otherwise, std::move(adjust));
}

// The same for `PopupWindow::AskOnce` and `AskStore`, which say what to do at its ends.
template <class Response, class Request> auto Asking(const std::string& endpoint, const Ptr<Request>& request,
                                                     std::function<void(Response&)> adjust = nullptr) {
    return [=](std::function<void(Response&)> then, std::function<void()> otherwise) {
        Ask<Response>(endpoint, request, std::move(then), std::move(otherwise), adjust);
    };
}

// A request with these values in its own fields, or its base's when it has none.
template <class Request, class... Fields> Ptr<Request> With(Fields... fields) {
    if constexpr (requires { Request{{}, std::move(fields)...}; })
        return Ptr<Request>::Make(Request{{}, std::move(fields)...});
    else
        return Ptr<Request>::Make(Request{{{}, std::move(fields)...}});
}
