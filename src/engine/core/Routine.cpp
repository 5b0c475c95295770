/*
 * Runs coroutine flows that wait between their steps. Start lists a flow and steps it at once;
 * later Tick and TickEndOfFrame step the listed flows that are due, and Step resumes the coroutine
 * until a yield asks for a later frame or a wait still holds. Nested parts are stepped by the flow
 * that runs them instead of being listed. Stop only marks flows as over; TickEndOfFrame unlists
 * them and destroys their coroutines.
 */
#include "engine/core/Routine.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"

using State = Routine::State;

static std::vector<std::shared_ptr<State>> running;   // in the order of their start

Routine::operator bool() const { return state && !state->over; }

void Routine::promise_type::unhandled_exception() {
    Log::Exception(std::current_exception(), "A routine ended");
}

std::suspend_always Routine::promise_type::yield_value(NextFrame) {
    state->pause = true;
    return {};
}

std::suspend_always Routine::promise_type::yield_value(EndOfFrame) {
    state->pause = state->atEndOfFrame = true;
    return {};
}

std::suspend_always Routine::promise_type::yield_value(Seconds wait) {
    state->pause = true;
    // Time counts from the next frame on: 0.05 s at a dt of 0.02 leaves 0.03, 0.01, then -0.01, so
    // the flow goes on in the third later frame.
    state->keepWaiting = [left = wait.duration]() mutable { return (left -= Clock::dt) > 0; };
    return {};
}

std::suspend_always Routine::promise_type::yield_value(RealSeconds wait) {
    state->pause = true;
    state->keepWaiting = [left = wait.duration]() mutable { return (left -= Clock::unscaledDt) > 0; };
    return {};
}

std::suspend_always Routine::promise_type::yield_value(KeepWaiting wait) {
    state->keepWaiting = std::move(wait.test);
    return {};
}

std::suspend_always Routine::promise_type::yield_value(Routine other) {
    // Must come before the move, which empties `other`. An unstarted routine becomes a nested
    // part; an empty one lets the flow go on at once.
    state->innerIsNested = other.state && !other.state->started;
    state->inner = std::move(other.state);
    return {};
}

static void Step(std::shared_ptr<State> keptAlive);   // by value: a flow may stop itself

// Whether the flow still waits for its inner one.
static bool WaitsForInner(const std::shared_ptr<State>& flow) {
    if (!flow->inner) return false;
    if (flow->innerIsNested) {
        flow->inner->started = true;
        Step(flow->inner);
    }
    if (!flow->inner->over) {
        // A nested part can end outside our own step, too: when the flow that it waits for ends.
        if (!std::exchange(flow->listedAsWaiter, true)) flow->inner->waiters.push_back(flow);
        return true;
    }
    flow->inner.reset();
    flow->listedAsWaiter = false;
    return false;
}

static bool Waits(State& flow) {
    if (!flow.keepWaiting) return false;
    try {
        if (flow.keepWaiting()) return true;
    } catch (...) {
        Log::Exception(std::current_exception(), "A routine ended while it waited");
        flow.over = true;
    }
    flow.keepWaiting = nullptr;
    return flow.over;
}

static void Step(std::shared_ptr<State> keptAlive) {
    State& flow = *keptAlive;
    // A part that ends steps its waiters, perhaps the very flow that is stepping it. The flag
    // turns that call away, as a running coroutine must not be resumed; the outer loop then sees
    // the end itself.
    if (flow.stepping || flow.over) return;
    flow.stepping = true;
    while (!flow.over) {
        // The inner step may have stopped this flow, hence the second look at `over`.
        if (WaitsForInner(keptAlive) || flow.over || Waits(flow)) break;
        flow.lastFrame = Clock::frame;
        flow.atEndOfFrame = false;
        flow.steps.resume();
        if (std::exchange(flow.pause, false)) break;
    }
    flow.stepping = false;
    if (!flow.over) return;
    for (const auto& waiter : std::exchange(flow.waiters, {}))
        if (auto other = waiter.lock()) Step(other);
}

// The part of a flow that makes the next step.
static const State& Innermost(const State& flow) {
    return flow.inner && flow.innerIsNested ? Innermost(*flow.inner) : flow;
}

static void Release(State& flow) {
    if (flow.inner && flow.innerIsNested) Release(*flow.inner);
    flow.inner.reset();
    flow.keepWaiting = nullptr;
    // Taken out before it is destroyed, so that ~State finds null and does not destroy it again.
    if (auto steps = std::exchange(flow.steps, nullptr)) steps.destroy();
}

Routine Routines::Start(Routine routine, Object* owner) {
    if (!routine.state) return routine;
    routine.state->started = true;
    routine.state->owner = owner;
    running.push_back(routine.state);
    Step(routine.state);
    return routine;
}

void Routines::Stop(const Routine& routine) {
    for (auto flow = routine.state; flow; flow = flow->innerIsNested ? flow->inner : nullptr)
        flow->over = true;
}

void Routines::StopAll(const Object* owner) {
    for (size_t i = 0; i < running.size(); ++i)
        if (running[i]->owner == owner) Stop(Routine(running[i]));
}

void Routines::Tick() {
    // The count is fixed first: flows started by these steps had their first step in Start. The
    // copy stays valid when push_back moves the list.
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        auto flow = running[i];
        // While a nested part runs, the outer lastFrame is old; only the part's tells whether this
        // frame's step is done.
        const State& part = Innermost(*flow);
        if (!part.atEndOfFrame && part.lastFrame != Clock::frame) Step(flow);
    }
}

void Routines::TickEndOfFrame() {
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        auto flow = running[i];
        if (Innermost(*flow).atEndOfFrame) Step(flow);
    }
    // Released only when they have left the list: what a flow held may start others as it goes.
    std::vector<std::shared_ptr<State>> ended;
    std::erase_if(running, [&](const auto& flow) {
        if (flow->over) ended.push_back(flow);
        return flow->over;
    });
    for (const auto& flow : ended) Release(*flow);
}

int Routines::RunningCount() { return int(running.size()); }
