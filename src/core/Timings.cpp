/*
 * Measures running code and logs the time: PROFILE keeps nested samples on a stack, Bench reads
 * one shared stopwatch when its object is destroyed.
 */
#include "core/Timings.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"

void PROFILE::END2() {
    if (Samples.empty()) throw std::logic_error("A timing ends that never began");
    const TimedSample sample = Pop(Samples);
    KivLogger::LogError("Sample '{0}' Took: {1}", sample.Name, DurationText(sample.Watch.ElapsedSeconds()));
}

Bench Bench::Begin(std::string measured, bool showLog) {
    name = std::move(measured);
    debugLog = showLog;
    stopwatch = {};
    // Built directly in the caller's variable, so Dispose runs at the end of the caller's block,
    // not here.
    return {};
}

void Bench::Dispose() {
    stopwatch.Stop();
    lastTimeSpan = stopwatch.ElapsedSeconds();
    const auto seconds = int64_t(lastTimeSpan);
    // Ms is the whole time, not a remainder: 61.5 seconds give Min 1, Sec 1, Ms 61500.
    results = Formatted("[BENCH ({0})] ==> Min: {1} Sec: {2} Ms: {3:0.####}", name, seconds / 60 % 60,
                        seconds % 60, lastTimeSpan * 1000);
    if (debugLog) Log::Info(results);
}
