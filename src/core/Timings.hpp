#pragma once
#include "engine/core/Clock.hpp"
#include <string>
#include <vector>

struct TimedSample {
    std::string Name;
    Stopwatch Watch;
};

// Timings that may lie within each other. The end logs the newest; without one it throws std::logic_error.
struct PROFILE {
    static inline std::vector<TimedSample> Samples;

    static void BEGIN2(std::string sample) { Samples.push_back({std::move(sample), {}}); }
    static void END2();
    static void BEGIN_W(std::string sample) { BEGIN2(std::move(sample)); }
    static void END_W() { END2(); }

    // Marks that may stay in the code: they measure nothing.
    static void BEGIN(std::string_view) {}
    static void END() {}
};

// Times a block: `const auto bench = Bench::Begin("Loading", true);`. All share one stopwatch, which each begin restarts.
class [[nodiscard]] Bench {
public:
    static Bench Begin(std::string name, bool showLog);
    ~Bench() { Dispose(); }
    static void Dispose();

    static inline std::string results;       // of the last one that ended
    static inline double lastTimeSpan = 0;   // seconds

private:
    Bench() = default;
    static inline Stopwatch stopwatch;
    static inline std::string name;
    static inline bool debugLog = false;
};
