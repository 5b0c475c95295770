#pragma once
#include <cstdint>

// The server's only clock. It follows real time, or the steps of games that go in step with the server.
class ServerClock {
public:
    static constexpr int STEPS_PER_SECOND = 60;

    int64_t UnixMs() const;
    int64_t UnixSeconds() const { return UnixMs() / 1000; }
    int64_t Ms() const;   // for waits: it goes on evenly when the date is set
    void MoveBy(int64_t seconds) { startMs += seconds * 1000; }

    bool FollowsSteps() const { return followsSteps; }
    void FollowSteps(int64_t fromUnixMs);
    void Step() { ++steps; }
    void FollowRealTime();   // goes on from where it stands

private:
    bool followsSteps = false;
    int64_t startMs = 0;   // of the steps; in real time what it is ahead
    int64_t steps = 0;
};
