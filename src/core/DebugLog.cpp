/*
 * Stamps each line with the running time and, at 1000 lines, drops the oldest 500 first.
 */
#include "core/DebugLog.hpp"
#include "engine/core/Clock.hpp"

constexpr size_t MOST_LINES = 1000;

std::vector<std::string> DebugLog::lines;

void DebugLog::AddLine(const std::string& text) {
    if (lines.size() >= MOST_LINES) lines.erase(lines.begin(), lines.begin() + MOST_LINES / 2);
    lines.push_back(Formatted("{0}: {1}", float(Clock::realtime), text));
}
