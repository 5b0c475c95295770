#include "core/KivLogger.hpp"

void KivLogger::Write(eLogLevel level, const TextOf& message, std::initializer_list<TextOf> arguments) {
    std::string text;
    message.AppendTo(text);
    ::Log::Write(level, Formatted(text, arguments));
}

void KivLogger::Attention(const TextOf& message) {
    std::string text = "[ATN] ";
    message.AppendTo(text);
    ::Log::Write(eLogLevel::Error, text);
}
