#pragma once
#include <type_traits>
#include <unordered_map>
#include <utility>

// Calls an optional callback; without one a function answers the default value of its result.
// It is taken by value because the call may well replace or destroy the field it came from.
template <class F, class... A> auto SafeInvoke(F callback, A&&... arguments) {
    using Result = std::decay_t<std::invoke_result_t<F&, A...>>;
    if (callback) return Result(callback(std::forward<A>(arguments)...));
    return Result();
}

// The same function, called once only: at the first request, also when it fails or asks for itself.
template <class F>
requires std::is_invocable_v<F&>
auto Memoize(F getValue) {
    using Value = std::decay_t<std::invoke_result_t<F&>>;
    return [getValue = std::move(getValue), hasValue = false, value = Value()]() mutable {
        if (!std::exchange(hasValue, true)) value = getValue();
        return value;
    };
}

// The same function, called once for each argument. Results are kept for good: meant for few arguments.
template <class Argument, class F> auto Memoize(F func) {
    using Value = std::decay_t<std::invoke_result_t<F&, const Argument&>>;
    return [func = std::move(func),
            known = std::unordered_map<Argument, Value>()](const Argument& argument) mutable {
        const auto found = known.find(argument);
        return found != known.end() ? found->second : known.emplace(argument, func(argument)).first->second;
    };
}
