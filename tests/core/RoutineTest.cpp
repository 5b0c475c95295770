/*
 * Follows routines over frames: the first step at the start, one step per frame after that,
 * nesting, waiting, stopping and the end with a component. The flows write their steps into one
 * shared text, and the helpers hand it out and empty it after a start or a frame, so a check sees
 * just the latest steps. RunningCount shows whether a flow was left over.
 */
#include "engine/core/Routine.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

static std::string steps;

// name is taken by value, since the flow outlives the call that made it. With 2 frames it takes
// three steps: a0, a1 and a!.
static Routine CountCR(std::string name, int frames) {
    for (int i = 0; i < frames; ++i) {
        steps += name + std::to_string(i) + " ";
        co_yield NextFrame{};
    }
    steps += name + "! ";
}

static Routine OuterCR() {
    co_yield CountCR("in", 1);   // a part of this flow
    steps += "between ";
    co_yield Routines::Start(CountCR("other", 1));   // a flow of its own that is waited for
    steps += "end ";
}

static std::string Frame() {
    RunFrame();
    return std::exchange(steps, {});
}

static std::string Start(Routine routine) {
    Routines::Start(std::move(routine));
    return std::exchange(steps, {});
}

struct Walker : Component {
    int way = 0;
    Routine WalkCR(std::function<void()> atThird) {
        while (true) {
            if (++way == 3) atThird();
            co_yield NextFrame{};
        }
    }
    void Update() override {
        if (way == 0) StartRoutine(WalkCR([] {}));   // its second step belongs to the next frame
    }
};
KV_RECORD(Walker, Component, way)

TEST_CASE("a routine runs its first step at once and others once a frame") {
    CHECK(Start(CountCR("a", 2)) == "a0 ");
    CHECK(Frame() == "a1 ");
    CHECK(Frame() == "a! ");
    CHECK(Frame() == "");

    CHECK(Start(OuterCR()) == "in0 ");
    // One frame brings the end of the inner flow, the next line of the outer one and the first
    // step of the flow started there.
    CHECK(Frame() == "in! between other0 ");
    CHECK(Frame() == "other! end ");
    CHECK(Routines::RunningCount() == 0);
}

TEST_CASE("a routine started in an update goes on in the next frame, and ends with its component") {
    auto walker = SceneObject::Make("walker")->AddComponent<Walker>();
    RunFrame();
    CHECK(walker->way == 1);
    RunFrame();
    CHECK(walker->way == 2);
    walker->object->SetActive(false);
    walker->object->SetActive(true);
    RunFrame();
    // Switching the object off has ended the routine, and Update does not start another, as way is
    // no longer 0.
    CHECK(walker->way == 2);
    Scene::UnloadAll();
    RunFrame();
}

TEST_CASE("a routine may destroy its own object and stop itself") {
    auto walker = SceneObject::Make("walker")->AddComponent<Walker>();
    // With way at 1, Update starts no routine of its own; the start below makes it 2, and the next
    // frame reaches the third step.
    walker->way = 1;
    Routine handle = walker->StartRoutine(walker->WalkCR([walker] { walker->object->DestroyNow(); }));
    CHECK(handle);
    RunFrame();
    CHECK_FALSE(walker);
    CHECK_FALSE(handle);
    RunFrame();
    CHECK(Routines::RunningCount() == 0);
}

TEST_CASE("what a flow holds may start and stop others when it goes") {
    struct Guard {
        std::function<void()> go;
        ~Guard() { go(); }
    };
    const auto holdCR = [](std::function<void()> go) -> Routine {
        // guard lives in the frame of the flow, so go runs when the flow is destroyed, even though
        // the loop has no end.
        const Guard guard{std::move(go)};
        while (true) co_yield NextFrame{};
    };
    int gone = 0;
    const Routine other = Routines::Start(holdCR([&] { ++gone; }));
    Routines::Stop(Routines::Start(holdCR([&] {
        Routines::Stop(other);
        for (int i = 0; i < 100; ++i) Start(CountCR("", 1));
    })));
    Frame();
    // The endings come in the second frame, so the 100 flows were started during the first: that
    // is when the stopped flow goes.
    CHECK(Frame().size() == 100 * std::string("! ").size());
    CHECK(gone == 1);
    CHECK(Routines::RunningCount() == 0);
}

TEST_CASE("waits count only the time of later frames") {
    Clock::UseFixedStep(0);
    int frames = 0;
    // The lambda holds nothing: it is gone after this line while the flow goes on, so a capture
    // would dangle.
    Routine wait = Routines::Start([]() -> Routine { co_yield Seconds{0.5f}; }());
    Clock::timeScale = 0.5f;
    for (; wait && frames < 100; ++frames) RunFrame();
    Clock::timeScale = 1;
    // 0.5 s at half speed take 1 s of frames, which is 60 of them.
    CHECK(frames == doctest::Approx(60).epsilon(0.02));
}
