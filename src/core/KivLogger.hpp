#pragma once
#include "core/Formatted.hpp"
#include "engine/core/Log.hpp"

// Error lines of players' devices reach our server; Attention is for developers only.
// The arguments take the places {0}, {1} ... of the message.
struct KivLogger {
    template <class... A> static void Log(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Info, message, {TextOf(arguments)...});
    }
    template <class... A> static void LogWarning(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Warning, message, {TextOf(arguments)...});
    }
    template <class... A> static void LogError(const TextOf& message, const A&... arguments) {
        Write(eLogLevel::Error, message, {TextOf(arguments)...});
    }
    static void Attention(const TextOf& message);

    // Answers the expression: for conditions that should always hold.
    static bool SanityCheck(bool expression, std::string_view) { return expression; }

private:
    static void Write(eLogLevel level, const TextOf& message, std::initializer_list<TextOf> arguments);
};
