#pragma once
#include "engine/core/Object.hpp"
#include <memory>

// Shares a record: whoever holds it sees what the server's answers change in it. `->` on none throws.
template <class T> class Ptr : public std::shared_ptr<T> {
    using Base = std::shared_ptr<T>;

public:
    using Base::Base;
    Ptr(Base other) : Base(std::move(other)) {}

    template <class... A> static Ptr Make(A&&... arguments) {
        return std::make_shared<T>(std::forward<A>(arguments)...);
    }
    T* operator->() const {
        if (!this->get()) ThrowNone(__PRETTY_FUNCTION__);
        return this->get();
    }
    T& operator*() const { return *operator->(); }
};
