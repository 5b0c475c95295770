#pragma once
#include "engine/core/Log.hpp"
#include "engine/core/Object.hpp"
#include <array>
#include <cstring>
#include <memory>

// What several may listen to. Handlers are operations of objects, or plain functions, and are called in the
// order in which they were added. One whose object is destroyed is passed over, and an error ends that
// handler alone. What is added or removed during a call counts from the next call on.
template <class... A> class Event {
public:
    template <class T, class Base> void Add(T* target, void (Base::*operation)(A...)) {
        Edit().push_back(Handler::Make(static_cast<Base*>(target), operation));
    }
    template <class T, class Base> void Remove(T* target, void (Base::*operation)(A...)) {
        Remove(Handler::Make(static_cast<Base*>(target), operation));
    }
    template <class T, class Base> bool HasHandler(T* target, void (Base::*operation)(A...)) const {
        return Has(Handler::Make(static_cast<Base*>(target), operation));
    }
    void Add(void (*function)(A...)) { Edit().push_back(Handler::Make(function)); }
    void Remove(void (*function)(A...)) { Remove(Handler::Make(function)); }
    bool HasHandler(void (*function)(A...)) const { return Has(Handler::Make(function)); }

    void Clear() { handlers.reset(); }
    explicit operator bool() const { return handlers && !handlers->empty(); }
    void operator()(A... arguments) const {
        if (const auto now = handlers)
            for (const Handler& handler : *now) handler.Call(arguments...);
    }

private:
    struct Handler {
        void (*invoke)(const Handler&, A...) = nullptr;
        void* target = nullptr;
        Ref<Object> object;   // the target, when it can be destroyed
        bool canBeDestroyed = false;
        std::array<char, 2 * sizeof(void*)> code{};
        bool operator==(const Handler&) const = default;

        template <class Function> Function Code() const {
            Function function;
            std::memcpy(&function, code.data(), sizeof function);
            return function;
        }

        template <class Base> static Handler Make(Base* target, void (Base::*operation)(A...)) {
            using Operation = void (Base::*)(A...);
            Handler handler{[](const Handler& h, A... arguments) {
                (static_cast<Base*>(h.target)->*h.template Code<Operation>())(arguments...);
            }};
            handler.target = target;
            if constexpr (std::is_base_of_v<Object, Base>) {
                handler.object = target;
                handler.canBeDestroyed = true;
            }
            std::memcpy(handler.code.data(), &operation, sizeof operation);
            return handler;
        }

        static Handler Make(void (*function)(A...)) {
            Handler handler{
                [](const Handler& h, A... arguments) { h.template Code<void (*)(A...)>()(arguments...); }};
            std::memcpy(handler.code.data(), &function, sizeof function);
            return handler;
        }

        void Call(A... arguments) const {
            if (canBeDestroyed && !object) return;
            try {
                invoke(*this, arguments...);
            } catch (...) {
                Log::Exception(std::current_exception(), "An event handler ended");
            }
        }
    };

    bool Has(const Handler& handler) const {
        return handlers && std::find(handlers->begin(), handlers->end(), handler) != handlers->end();
    }

    void Remove(const Handler& handler) {
        if (!Has(handler)) return;
        auto& list = Edit();
        list.erase(std::find(list.begin(), list.end(), handler));
    }

    // A call under way keeps the list that it began with.
    std::vector<Handler>& Edit() {
        if (!handlers || handlers.use_count() > 1)
            handlers = handlers ? std::make_shared<std::vector<Handler>>(*handlers)
                                : std::make_shared<std::vector<Handler>>();
        return *handlers;
    }

    std::shared_ptr<std::vector<Handler>> handlers;
};
