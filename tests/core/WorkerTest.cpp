/*
 * Runs work on other threads and hands the results over when Deliver is called. Deliver also waits
 * here for the work already given out, which is why a test must let its jobs end before calling
 * it.
 */
#include "engine/core/Worker.hpp"
#include "engine/core/Clock.hpp"
#include <atomic>
#include <doctest/doctest.h>
#include <thread>

TEST_CASE("decoded results arrive in the order of the calls, and only when frames start") {
    Clock::UseFixedStep(0);
    std::string arrived;
    std::atomic<bool> mayEnd = false;
    // The first job is held back until the others have been given out, so they may be finished
    // sooner and still have to arrive later.
    Worker::Run(
        [&] {
            while (!mayEnd) std::this_thread::yield();
            return std::make_unique<int>(1);
        },
        [&](std::unique_ptr<int> one) {
            arrived += std::to_string(*one);
            // This result belongs to the next Deliver, hence 103 first and 1034 after it.
            Worker::Run([] { return 4; }, [&](int four) { arrived += std::to_string(four); });
        });
    // A job that throws still calls its receiver, with the value 0.
    Worker::Run([]() -> int { throw std::runtime_error("no picture"); },
                [&](int none) { arrived += std::to_string(none); });
    // A receiver that throws must not keep the next one from its result.
    Worker::Run([] { return 3; }, [&](int) -> void { throw std::runtime_error("nobody there"); });
    Worker::Run([] { return 3; }, [&](int three) { arrived += std::to_string(three); });
    mayEnd = true;
    CHECK(arrived == "");
    Worker::Deliver();
    CHECK(arrived == "103");
    Worker::Deliver();
    CHECK(arrived == "1034");
}

TEST_CASE("what is prepared is there at once for whoever needs it, however busy the other threads are") {
    Clock::UseFixedStep(0);
    std::atomic<bool> mayEnd = false;
    // Sixteen jobs that cannot end yet are there to keep the threads busy, so Take has to do the
    // work itself.
    for (int i = 0; i < 16; ++i)
        Worker::Run(
            [&mayEnd, i] {
                while (!mayEnd) std::this_thread::yield();
                return i;
            },
            [](int) {});
    int made = 0;
    Prepared<std::string> text([&] { return std::to_string(++made); });
    CHECK(text.Take() == "1");
    CHECK_FALSE(text);
    mayEnd = true;
    Worker::Deliver();   // its turn comes when it is taken already
    // The prepared job finds its value taken and does not make a second one.
    CHECK(made == 1);
}

TEST_CASE("what could not be prepared is tried again by whoever needs it") {
    Clock::UseFixedStep(0);
    int tries = 0;
    Prepared<int> number([&] { return ++tries == 1 ? throw std::runtime_error("busy") : tries; });
    Worker::Deliver();   // the first try is over by now
    CHECK(number.Take() == 2);
}
