#pragma once
#include <cstdint>

// The server's only clock. It follows real time, or the steps of games that go in step with the server.
class ServerClock {
public:
    static constexpr int STEPS_PER_SECOND = 60;

    int64_t UnixMs() const;
    int64_t UnixSeconds() const { return UnixMs() / 1000; }
    int64_t Ms() const;   // for waits: it goes on evenly, whatever is set or followed
    void MoveBy(int64_t seconds) { dateAheadMs += seconds * 1000; }

    void FollowSteps(int64_t fromUnixMs);
    void Step() { ++steps; }
    void FollowRealTime();   // goes on from where it stands

private:
    void Follow(bool toSteps, int64_t unixMs);

    bool followsSteps = false;
    int64_t steps = 0;
    int64_t aheadMs = 0;       // Ms, of the steps or of the machine's
    int64_t dateAheadMs = 0;   // the date, of Ms with steps or of the machine's
};
