/*
 * Advances the program's time once per frame and answers for clocks and stopwatches. With fixed
 * steps these follow the counted frames, otherwise the machine's clocks. The mode, the start of
 * the fixed wall clock and its shift are shared by the whole process.
 */
#include "engine/core/Clock.hpp"
#include <chrono>
#include <ctime>

static bool fixedStep = false;
static int64_t fixedStartMs = 0;
static int64_t aheadMs = 0;   // of the wall clock

static double SteadySeconds() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return duration<double>(steady_clock::now() - start).count();
}

void Clock::UseFixedStep(int64_t startUnixMs) {
    fixedStep = true;
    fixedStartMs = startUnixMs;
}

bool Clock::IsFixedStep() { return fixedStep; }

void Clock::Reset() {
    fixedStep = false;
    aheadMs = 0;
    timeScale = 1;
    dt = unscaledDt = 0;
}

void Clock::BeginFrame() {
    static double last = 0;
    ++frame;
    const double now = SteadySeconds();
    const double passed = fixedStep ? double(STEP) : now - last;
    // Kept up to date with fixed steps too, so the first real frame after Reset does not measure
    // all the time since they began.
    last = now;
    // After a real stall of 2 s, dt is 0.5 s times the scale, while realtime below takes the full
    // 2 s.
    unscaledDt = std::min(float(passed), LONGEST_FRAME);
    dt = unscaledDt * timeScale;
    time += dt;
    realtime += fixedStep ? 1 / 60.0 : passed;
}

int64_t Clock::Ms() { return fixedStep ? int64_t(realtime * 1000) : MachineClock::Ms(); }

int64_t Clock::UnixMs() { return aheadMs + (fixedStep ? fixedStartMs + Ms() : MachineClock::UnixMs()); }

void Clock::MoveWallClockBy(int64_t seconds) { aheadMs += seconds * 1000; }

int64_t MachineClock::Ms() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);   // the steady clock leaves out what a laptop has slept
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1000000;
}

int64_t MachineClock::UnixMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

double Stopwatch::Now() { return fixedStep ? Clock::realtime : SteadySeconds(); }

void Stopwatch::Stop() {
    // Only a running watch adds its stretch, so a second Stop changes nothing.
    if (running) before += Now() - since;
    running = false;
}

void Stopwatch::Continue() {
    // A running watch keeps its start, or the stretch so far would be lost.
    if (!running) since = Now();
    running = true;
}

int64_t Stopwatch::ElapsedMs() const { return int64_t(ElapsedSeconds() * 1000); }
