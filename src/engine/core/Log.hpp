#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>

enum class eLogLevel { Info, Warning, Error, Assertion, Exception };

// The engine's log: lines go to the LogFile and to the hooks.
struct Log {
    static void Info(std::string_view text) { Write(eLogLevel::Info, text); }
    static void Warning(std::string_view text) { Write(eLogLevel::Warning, text); }
    static void Error(std::string_view text) { Write(eLogLevel::Error, text); }
    static void Exception(const std::exception_ptr& error, std::string_view during);
    static void Write(eLogLevel level, std::string_view text);

    // The stack is the names of the calls that led to the line, from Error on. What a hook logs reaches no hook.
    using Hook = std::function<void(eLogLevel level, const std::string& text, const std::string& stack)>;
    // Answers the number by which the hook is removed. Lines of other threads arrive with the next frame.
    static int AddMainThreadHook(Hook hook);
    static void RemoveHook(int number);
    static void DeliverFromOtherThreads();   // called by the frame loop
};

const char* NameOf(eLogLevel level);
