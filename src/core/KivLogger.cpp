/*
 * Turns the message into text, fills in its arguments and hands the line to the engine's log;
 * Attention and NotSupported log errors.
 */
#include "core/KivLogger.hpp"

void KivLogger::Write(eLogLevel level, const TextOf& message, std::initializer_list<TextOf> arguments) {
    std::string text;
    message.AppendTo(text);
    ::Log::Write(level, Formatted(text, arguments));
}

void KivLogger::Attention(const TextOf& message) { LogError("{0} {1}", ATTENTION_PREFIX, message); }
void KivLogger::NotSupported(const TextOf& feature) { LogError("{0} is not supported!", feature); }
