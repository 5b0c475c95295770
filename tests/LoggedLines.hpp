/*
 * Collects the main thread's log texts through a hook that captures this object, so the destructor
 * removes the hook and copying is ruled out.
 */
#pragma once
#include "engine/core/Log.hpp"
#include <utility>
#include <vector>

// What the main thread logs while it lives.
class LoggedLines {
public:
    LoggedLines()
        : hook(Log::AddMainThreadHook(
              [this](eLogLevel, const std::string& text, auto&) { lines.push_back(text); })) {}
    ~LoggedLines() { Log::RemoveHook(hook); }
    LoggedLines(const LoggedLines&) = delete;

    std::vector<std::string> Take() { return std::exchange(lines, {}); }

private:
    std::vector<std::string> lines;
    int hook;
};
