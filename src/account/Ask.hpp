#pragma once
#include "account/KivApiServer.hpp"
#include "core/CallbackExtensions.hpp"

// Merges a successful answer with `merge`. Every other end of the request is `otherwise`.
template <class Response, class Request, class F>
void Ask(const std::string& endpoint, const Ptr<Request>& request, F merge, std::function<void()> otherwise) {
    KivApiServer::SendRequest<Response>(
        endpoint, request,
        [merge = std::move(merge), otherwise](Response& answer) {
            answer.success ? merge(answer) : SafeInvoke(otherwise);
        },
        otherwise);
}

// For answers that the caller merges.
template <class Response> auto HandOn(std::function<void(const Response&)> callback) {
    return [callback = std::move(callback)](const Response& answer) { SafeInvoke(callback, answer); };
}

template <class Request> Ptr<Request> With(Request request) { return Ptr<Request>::Make(std::move(request)); }
