/*
 * Checks in which frame coroutines and delayed calls run. Routines and callbacks append words to
 * the shared string trace, and Take hands that string out and empties it, so a check sees just
 * what happened since the last Take. GameFrames moves the time on by frames of a sixtieth of a
 * second: half a second takes 30 of them. A routine started without a delay runs at once up to its
 * first wait.
 */
#include "tests/library/GameFrames.hpp"
#include <doctest/doctest.h>

static std::string trace;
static std::string Take() { return std::exchange(trace, {}); }
static std::function<void()> Note(std::string_view what) {
    return [what] { trace += what; };
}
static Routine FramesCR(int frames) {
    trace += "begin ";
    for (; frames > 0; --frames) co_yield NextFrame{};
    trace += "end ";
}

TEST_CASE("delayed calls come exactly when asked for") {
    GameFrames game;
    struct Case {
        std::string_view what;
        std::function<void()> start;
        int frames;
    };
    const Case cases[] = {
        {"no delay", [] { CHECK_FALSE(RoutineHost::DelayedFunction(Note("!"), 0)); }, 0},
        {"negative delay", [] { RoutineHost::DelayedFunction(Note("!"), -1); }, 0},
        {"short delay", [] { CHECK(RoutineHost::DelayedFunction(Note("!"), 0.01f)); }, 1},
        {"half a second", [] { RoutineHost::DelayedFunction(Note("!"), 0.5f); }, 30},
        {"next frame", [] { RoutineHost::RunNextFrame(Note("!")); }, 1},
        {"three frames", [] { RoutineHost::RunNextFrame(Note("!"), 3); }, 3},
        {"no frames", [] { RoutineHost::RunNextFrame(Note("!"), 0); }, 0},
        {"condition holds already", [] { RoutineHost::RunWhen([] { return true; }, Note("!")); }, 0},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        c.start();
        int frames = 0;
        // Take is asked before the first frame runs, so a call made during start counts as 0
        // frames. The limit of 100 ends the loop if the call never comes.
        while (Take().empty() && frames < 100) {
            game.Run(1);
            ++frames;
        }
        CHECK(frames == c.frames);
    }
}

TEST_CASE("onFinish follows its routine, and a delay stands still in a pause") {
    GameFrames game;
    RoutineHost::StartCR(FramesCR(1), Note("finished"));
    CHECK(Take() == "begin ");
    game.Run(1);
    CHECK(Take() == "end finished");

    bool paused = true;
    // The lambda reads paused by reference, so the assignment below takes effect without a new
    // check. The delay of 0.1 seconds is about 6 frames: the 60 paused ones don't count, 5 are too
    // few and 7 are enough.
    RoutineHost::pauseCheck = [&] { return paused; };
    RoutineHost::StartCR(FramesCR(0), Note("finished"), 0.1f);
    game.Run(60);
    CHECK(Take() == "");
    paused = false;
    game.Run(5);
    CHECK(Take() == "");
    game.Run(2);
    CHECK(Take() == "begin end finished");
}

static Routine AfterCR(RoutineHandle other) {
    co_yield other;
    trace += "after ";
    co_yield NextFrame{};
    trace += "later ";
}

TEST_CASE("a nested part that waits goes on in the frame in which the other routine ends, once") {
    GameFrames game;
    const RoutineHandle older = RoutineHost::StartCR(FramesCR(1));
    // A coroutine made by a lambda reads its captures through the closure object, so the closure
    // has to be a named local that outlives the routine.
    const auto waitForOlder = [=]() -> Routine { co_yield AfterCR(older); };
    const auto waitForNewer = []() -> Routine { co_yield AfterCR(RoutineHost::StartCR(FramesCR(1))); };
    RoutineHost::StartCR(waitForOlder());
    RoutineHost::StartCR(waitForNewer());
    Take();
    game.Run(1);
    CHECK(Take() == "end after end after ");
    game.Run(1);
    CHECK(Take() == "later later ");
}

TEST_CASE("stopping clears the caller's handles") {
    GameFrames game;
    RoutineHandle one = RoutineHost::StartCR(FramesCR(1));
    std::vector<RoutineHandle> several{
        RoutineHost::StartCR(FramesCR(1)), {}, RoutineHost::StartCR(FramesCR(1))};
    Take();
    RoutineHost::StopCR(one);
    // The first call has emptied the handle, and stopping an empty handle must do no harm. The
    // list below holds an empty one for the same reason.
    RoutineHost::StopCR(one);
    RoutineHost::StopCRs(several);
    CHECK(one == RoutineHandle());
    CHECK(several.empty());
    game.Run(2);
    CHECK(Take() == "");
}

TEST_CASE("a timed wait hands out the time of every counted frame") {
    GameFrames game;
    float sum = 0;
    int calls = 0;
    const auto flow = [&]() -> Routine {
        co_yield WaitAndDo(0.5f, nullptr, [&](float dt) { sum += dt, ++calls; });
    };
    game.Until(RoutineHost::StartCR(flow()));
    CHECK(sum == doctest::Approx(0.5f));
    CHECK(calls == 30);
    CHECK_FALSE(WaitUntil(0).test());
}
