#include "server/ServerClock.hpp"
#include <chrono>

static int64_t RealMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int64_t ServerClock::UnixMs() const { return startMs + (followsSteps ? Ms() : RealMs()); }

int64_t ServerClock::Ms() const {
    using namespace std::chrono;
    if (followsSteps) return steps * 1000 / STEPS_PER_SECOND;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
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
