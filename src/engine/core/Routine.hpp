#pragma once
#include "engine/core/Object.hpp"
#include <coroutine>
#include <functional>
#include <memory>
#include <type_traits>

// Timed flows: functions that return a Routine and say with co_yield what they wait for. Starting one runs
// its first step inside the call; later steps run once a frame. Parameters are taken by value: a reference,
// and what a lambda captured, is gone after the first wait.
// GCC 12 destroys some things twice: b in `co_yield a ? b() : c()`, and the members of a lambda or of a record in
// braces that a co_yield makes, as in `co_yield Show({.text = text})`. What owns memory is made before, or by a
// function that returns the whole wait.

struct NextFrame {};    // goes on in the next frame, also when started from an update
struct EndOfFrame {};   // after this frame's picture is finished
struct Seconds {        // that much scaled time of later frames
    float duration;
};
struct RealSeconds {   // that much unscaled time of later frames
    float duration;
};
struct KeepWaiting {   // asked at once, then every frame; false goes on in the same step
    // Not a record: it is made in a co_yield.
    KeepWaiting(std::function<bool()> test) : test(std::move(test)) {}
    std::function<bool()> test;
};

// The flow itself before it is started, and its handle afterwards. A handle is true only while the flow runs.
class Routine {
public:
    struct State;
    struct promise_type;

    Routine() = default;
    Routine(std::nullptr_t) {}
    explicit operator bool() const;
    bool operator==(const Routine&) const = default;

private:
    friend class Routines;
    explicit Routine(std::shared_ptr<State> state) : state(std::move(state)) {}
    std::shared_ptr<State> state;
};
using RoutineHandle = Routine;

class Routines {
public:
    // A routine with an owner ends when that component's object is deactivated; without one it ends by itself.
    static Routine Start(Routine routine, Object* owner = nullptr);

    // Takes the routine's own nested parts along, but not the routines that it merely waits for. Legal from
    // inside: the step that is running finishes.
    static void Stop(const Routine& routine);
    static void StopAll(const Object* owner);

    static void Tick();             // once a frame, after the updates
    static void TickEndOfFrame();   // after the picture; also frees what has ended
    static int RunningCount();
};

// One started flow. Another flow may wait for it, or run it as a nested part of itself.
struct Routine::State {
    std::coroutine_handle<> steps;
    std::function<bool()> keepWaiting;
    std::shared_ptr<State> inner;                // waited for: a nested part or another flow
    std::vector<std::weak_ptr<State>> waiters;   // flows that go on when this one ends
    const Object* owner = nullptr;
    uint32_t lastFrame = 0;       // in which a step ran
    bool innerIsNested = false;   // ours alone: started, stepped and stopped by us
    bool listedAsWaiter = false;
    bool pause = false;   // the step asked for a later frame
    bool atEndOfFrame = false;
    bool started = false, stepping = false, over = false;

    ~State() {
        if (steps) steps.destroy();
    }
};

struct Routine::promise_type {
    State* state = nullptr;
    Pin self;   // a member function's object keeps its memory until the flow has ended

    promise_type() = default;
    template <class First, class... Others> promise_type(First& first, Others&&...) {
        if constexpr (std::is_base_of_v<Object, std::remove_cv_t<First>>)
            self = Pin(const_cast<std::remove_cv_t<First>*>(&first));
    }

    Routine get_return_object() {
        auto made = std::make_shared<State>();
        made->steps = std::coroutine_handle<promise_type>::from_promise(*this);
        state = made.get();
        return Routine(std::move(made));
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept {
        state->over = true;
        return {};
    }
    void return_void() {}
    void unhandled_exception();   // ends this flow alone

    std::suspend_always yield_value(NextFrame);
    std::suspend_always yield_value(EndOfFrame);
    std::suspend_always yield_value(Seconds wait);
    std::suspend_always yield_value(RealSeconds wait);
    std::suspend_always yield_value(KeepWaiting wait);
    std::suspend_always yield_value(Routine other);
};
