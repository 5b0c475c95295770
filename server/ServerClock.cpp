#include "server/ServerClock.hpp"
#include <chrono>
#include <ctime>

static int64_t RealMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int64_t ServerClock::UnixMs() const { return startMs + (followsSteps ? Ms() : RealMs()); }

int64_t ServerClock::Ms() const {
    if (followsSteps) return steps * 1000 / STEPS_PER_SECOND;
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);   // the steady clock leaves out what a laptop has slept
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1000000;
}

void ServerClock::FollowSteps(int64_t fromUnixMs) {
    followsSteps = true;
    startMs = fromUnixMs;
    steps = 0;
}

void ServerClock::FollowRealTime() {
    if (!followsSteps) return;
    startMs = UnixMs() - RealMs();
    followsSteps = false;
}
