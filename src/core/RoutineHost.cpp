/*
 * Starts, delays and stops coroutines on the one host instance, and builds the waits that they
 * yield. The starters wrap their callbacks in a routine and pass it to StartCR, which goes through
 * instance, so OnCreated must have run before. WaitUntil is WaitAndDo without an action.
 */
#include "core/RoutineHost.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(RoutineHost, Component)

RoutineHandle RoutineHost::StartCR(Routine routine) { return instance->StartRoutine(std::move(routine)); }

RoutineHandle RoutineHost::StartCR(Routine routine, std::function<void()> onFinish, float startDelay) {
    return StartCR(StartCRCallback(std::move(routine), std::move(onFinish), startDelay));
}

// The given routine runs under a handle of its own while this one waits for it, so onFinish comes
// after its end.
Routine RoutineHost::StartCRCallback(Routine routine, std::function<void()> onFinish, float startDelay) {
    if (startDelay > 0) co_yield WaitUntil(startDelay, NotPaused);
    co_yield StartCR(routine);
    if (onFinish) onFinish();
}

void RoutineHost::StopCR(RoutineHandle& handle) {
    Routines::Stop(handle);
    handle = {};
}

void RoutineHost::StopCRs(std::vector<RoutineHandle>& handles) {
    // The list is emptied before the first stop, so anything a stop sets off finds no old handles
    // in it.
    for (const RoutineHandle& handle : std::exchange(handles, {})) Routines::Stop(handle);
}

RoutineHandle RoutineHost::DelayedFunction(std::function<void()> action, float time) {
    if (time > 0) return StartCR(DelayedFunctionCR(std::move(action), time));
    if (action) action();
    return {};
}

Routine RoutineHost::DelayedFunctionCR(std::function<void()> action, float time) {
    co_yield Seconds{time};
    if (action) action();
}

void RoutineHost::RunNextFrame(std::function<void()> action, int frames) {
    StartCR(RunNextFrameCR(std::move(action), frames));
}

Routine RoutineHost::RunNextFrameCR(std::function<void()> action, int frames) {
    // With 0 frames or fewer there is no wait, and the action runs as soon as the routine does.
    for (int i = 0; i < frames; ++i) co_yield NextFrame{};
    if (action) action();
}

Routine RoutineHost::RunWhile(std::function<bool()> condition, std::function<void()> code) {
    if (!condition || !code) co_return;
    while (condition()) {
        code();
        co_yield NextFrame{};
    }
}

void RoutineHost::RunWhen(std::function<bool()> condition, std::function<void()> code) {
    StartCR(RunWhenCR(std::move(condition), std::move(code)));
}

Routine RoutineHost::RunWhenCR(std::function<bool()> condition, std::function<void()> code) {
    if (!condition || !code) co_return;
    while (!condition()) co_yield NextFrame{};
    code();
}

KeepWaiting WaitUntil(float time, std::function<bool()> predicate) {
    return WaitAndDo(time, std::move(predicate), nullptr);
}

KeepWaiting WaitAndDo(float time, std::function<bool()> predicate, std::function<void(float dt)> action) {
    return {[time, predicate = std::move(predicate), action = std::move(action), passed = 0.0f]() mutable {
        if (!predicate || predicate()) {
            passed += RoutineHost::dt;
            if (action) action(RoutineHost::dt);
        }
        // The closure keeps passed, and calls in which the predicate fails add nothing to it. With
        // time 0.5 and dt 0.2 it grows to 0.2, 0.4 and 0.6, so the third call ends the wait.
        return passed < time;
    }};
}
