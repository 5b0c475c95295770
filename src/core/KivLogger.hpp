#pragma once
#include "core/Formatted.hpp"
#include "engine/core/Log.hpp"

// Error lines of players' devices reach our server; Attention is for developers only.
// The arguments take the places {0}, {1} ... of the message.
struct KivLogger {
    static constexpr const char* ATTENTION_PREFIX = "[ATN]";

    template <class... A> static void Log(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Info, message, {TextOf(arguments)...});
    }
    template <class... A> static void LogWarning(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Warning, message, {TextOf(arguments)...});
    }
    template <class... A> static void LogError(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Error, message, {TextOf(arguments)...});
    }
    template <class... A> static void LogFormat(const TextOf& message, const A&... arguments) {
        Log(message, arguments...);
    }
    template <class... A> static void LogErrorFormat(const TextOf& message, const A&... arguments) {
        LogError(message, arguments...);
    }
    static void Attention(const TextOf& message);
    static void NotSupported(const TextOf& feature = "Functionality");

    // Answers the expression: for conditions that should always hold.
    static bool SanityCheck(bool expression, std::string_view) { return expression; }
    static void Assert(bool, std::string_view) {}   // says what should hold, and writes nothing

private:
    static void Write(eLogLevel level, const TextOf& message, std::initializer_list<TextOf> arguments);
};
