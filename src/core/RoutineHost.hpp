#pragma once
#include "engine/scene/Component.hpp"

// The one component on which the game's timed flows run, so that a flow outlives whoever started it. A flow
// that touches an object tests it after every wait. The start scene holds the host.
class RoutineHost : public Component {
public:
    static inline Ref<RoutineHost> instance;
    static inline float dt = 0;   // scaled seconds of this frame, written by the application once a frame
    static inline std::function<bool()> pauseCheck;   // without one the game never counts as paused

    static bool IsPaused() { return pauseCheck && pauseCheck(); }
    static bool NotPaused() { return !IsPaused(); }

    static RoutineHandle StartCR(Routine routine);
    // The delay counts while the game is not paused. Stopping the returned handle before the routine has
    // begun prevents it; afterwards it only drops onFinish.
    static RoutineHandle StartCR(Routine routine, std::function<void()> onFinish, float startDelay = 0);
    static Routine StartCRCallback(Routine routine, std::function<void()> onFinish, float startDelay);

    // Nothing happens to an empty handle or one whose routine has ended.
    static void StopCR(const RoutineHandle& handle) { Routines::Stop(handle); }
    static void StopCR(RoutineHandle& handle);   // clears the caller's field, too
    static void StopCRs(std::vector<RoutineHandle>& handles);

    // At once, with an empty handle, when the time is 0 or less.
    static RoutineHandle DelayedFunction(std::function<void()> action, float time);
    static Routine DelayedFunctionCR(std::function<void()> action, float time);

    static void RunNextFrame(std::function<void()> action, int frames = 1);
    static Routine RunNextFrameCR(std::function<void()> action, int frames = 1);

    static Routine RunWhile(std::function<bool()> condition, std::function<void()> code);   // once a frame
    static void RunWhen(std::function<bool()> condition, std::function<void()> code);       // once, then ends
    static Routine RunWhenCR(std::function<bool()> condition, std::function<void()> code);

    void OnCreated() override { instance = this; }
};

// Waits of `co_yield`. Time counts in frames in which the predicate holds; a missing one always does.
KeepWaiting WaitUntil(float time, std::function<bool()> predicate = nullptr);
KeepWaiting WaitAndDo(float time, std::function<bool()> predicate, std::function<void(float dt)> action);

// A callback that a flow waits for: it hands out copies, and goes on from `co_yield` when one of them was called.
class Signal {
public:
    void operator()() const { *came = true; }
    explicit operator bool() const { return *came; }
    operator KeepWaiting() const {
        return {[came = came] { return !*came; }};
    }

private:
    std::shared_ptr<bool> came = std::make_shared<bool>(false);
};
