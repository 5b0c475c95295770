/*
 * Keeps one even time line while its source changes between the machine's clock and counted steps,
 * by carrying the difference over in two offsets.
 */
#include "server/ServerClock.hpp"
#include "engine/core/Clock.hpp"

int64_t ServerClock::UnixMs() const { return dateAheadMs + (followsSteps ? Ms() : MachineClock::UnixMs()); }

int64_t ServerClock::Ms() const {
    return aheadMs + (followsSteps ? steps * 1000 / STEPS_PER_SECOND : MachineClock::Ms());
}

void ServerClock::Follow(bool toSteps, int64_t unixMs) {
    const int64_t ms = Ms();
    followsSteps = toSteps;
    steps = 0;
    // Ms goes first: with steps, UnixMs contains aheadMs and can be set right only after it.
    aheadMs += ms - Ms();
    dateAheadMs += unixMs - UnixMs();
}

void ServerClock::FollowSteps(int64_t fromUnixMs) { Follow(true, fromUnixMs); }

void ServerClock::FollowRealTime() {
    if (followsSteps) Follow(false, UnixMs());
}
