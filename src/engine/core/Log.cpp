/*
 * Puts each line into the LogFile at once, on whatever thread it was written, and then brings it
 * to the hooks on the main thread. Lines of other threads wait in `waiting`, guarded by `lock`,
 * until DeliverFromOtherThreads hands them over. Hooks run after the lock is released, so that
 * they may log or change the hooks themselves.
 */
#include "engine/core/Log.hpp"
#include "engine/core/LogFile.hpp"
#include <cxxabi.h>
#include <execinfo.h>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

struct LogLine {
    eLogLevel level;
    std::string text, stack;
};

static std::mutex lock;
using Hooks = std::map<int, Log::Hook>;
static Hooks mainHooks;
static int lastHook = 0;
static std::vector<LogLine> waiting;   // lines of other threads for the main thread's hooks
static const std::thread::id mainThread = std::this_thread::get_id();
// Also ends the circle of a hook that throws: its exception is logged, and without this flag that
// line would call the same hook again.
static thread_local bool insideHook = false;

const char* NameOf(eLogLevel level) {
    constexpr const char* NAMES[] = {"Info", "Warning", "Error", "Assertion", "Exception"};
    return NAMES[int(level)];
}

static std::string CallNames() {
    void* calls[24];
    const int count = backtrace(calls, 24);
    char** symbols = backtrace_symbols(calls, count);
    std::string names;
    for (int i = 0; i < count && symbols; ++i) {
        std::string line = symbols[i];
        // From `game(_Z3Runv+0x12) [0x4011]` this cuts `_Z3Runv`, later shown as `Run()`. A frame
        // without a name, `game(+0x12)`, is skipped.
        const size_t open = line.find('('), plus = line.find('+', open);
        if (open == std::string::npos || plus == std::string::npos || plus == open + 1) continue;
        line = line.substr(open + 1, plus - open - 1);
        int status = 0;
        char* plain = abi::__cxa_demangle(line.c_str(), nullptr, nullptr, &status);
        // Names that are not mangled, such as `main`, fail here and stay as they are; the result
        // is then null, which free accepts.
        if (status == 0) line = plain;
        if (!line.starts_with("Log::")) names += line + '\n';
        free(plain);
    }
    free(symbols);
    return names;
}

// The hooks are copied: one of them may remove itself.
static void Call(const Hooks hooks, const LogLine& line) {
    if (insideHook) return;
    insideHook = true;
    for (const auto& [number, hook] : hooks) {
        try {
            hook(line.level, line.text, line.stack);
        } catch (...) {
            Log::Exception(std::current_exception(), "A hook of the log");
        }
    }
    insideHook = false;
}

void Log::Write(eLogLevel level, std::string_view text) {
    LogFile::Write(level, text);
    std::unique_lock guard(lock);
    if (mainHooks.empty()) return;
    // The stack must be taken now, on the writing thread: by the time a waiting line is delivered,
    // these calls have ended.
    const LogLine line{level, std::string(text), level < eLogLevel::Error ? std::string() : CallNames()};
    if (std::this_thread::get_id() != mainThread) return waiting.push_back(line);
    Hooks hooks = mainHooks;
    // The mutex is not recursive: a hook that logs or removes itself would otherwise block
    // forever.
    guard.unlock();
    Call(std::move(hooks), line);
}

void Log::Exception(const std::exception_ptr& error, std::string_view during) {
    std::string what = "unknown";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        what = e.what();
    } catch (...) {
    }
    Write(eLogLevel::Exception, std::string(during) + ": " + what);
}

int Log::AddMainThreadHook(Hook hook) {
    std::lock_guard guard(lock);
    return mainHooks.emplace(++lastHook, std::move(hook)).first->first;
}

void Log::RemoveHook(int number) {
    std::lock_guard guard(lock);
    mainHooks.erase(number);
}

void Log::DeliverFromOtherThreads() {
    std::vector<LogLine> lines;
    {
        std::lock_guard guard(lock);
        if (waiting.empty()) return;
        // Lines that arrive while the hooks run go into the emptied list and wait for the next
        // call.
        lines.swap(waiting);
    }
    for (const auto& line : lines) Call(mainHooks, line);
}
