#pragma once
#include <cstdint>

// Every time of the program. But for Ms and the wall clock, all of it stands still within a frame.
struct Clock {
    static inline uint32_t frame = 0;    // grows at the start of each frame
    static inline float timeScale = 1;   // 0.25 while a match is decided in slow motion
    static inline float dt = 0;          // seconds of this frame, scaled; the next one without the scale
    static inline float unscaledDt = 0;
    static inline double time = 0;   // scaled, and unscaled, both since the process started
    static inline double realtime = 0;

    static constexpr float STEP = 1 / 60.0f;
    static constexpr float LONGEST_FRAME = 0.5f;

    // Fixed steps make every frame exactly STEP long, and the wall clock follows the frames.
    static void UseFixedStep(int64_t startUnixMs);
    static bool IsFixedStep();
    static void Reset();   // real steps and the true wall clock again; what has passed stays

    static void BeginFrame();   // called by the frame loop alone

    static int64_t Ms();   // for waits: nobody can set it, and it goes on while the machine sleeps

    static int64_t UnixMs();   // UTC wall clock
    static int64_t UnixSeconds() { return UnixMs() / 1000; }
    static void MoveWallClockBy(int64_t seconds);   // for this program alone
};

// The machine's own clocks: fixed steps and a moved wall clock are nothing to them.
struct MachineClock {
    static int64_t Ms();       // goes on evenly, also while the machine sleeps
    static int64_t UnixMs();   // UTC
};

// Runs at once; may be stopped and go on.
class Stopwatch {
public:
    void Stop();
    void Continue();
    double ElapsedSeconds() const { return before + (running ? Now() - since : 0); }
    int64_t ElapsedMs() const;

private:
    static double Now();
    double since = Now(), before = 0;
    bool running = true;
};
