#include "core/StringExtensions.hpp"
#include <charconv>
#include <stdexcept>

std::string_view GetPostfix(std::string_view text) { return text.substr(text.rfind('_') + 1); }

int GetPostfixValue(std::string_view text) {
    const auto postfix = GetPostfix(text);
    int value = 0;
    const auto end = postfix.data() + postfix.size();
    return std::from_chars(postfix.data(), end, value).ptr == end ? value : 0;
}

std::string RemoveWhitespaces(std::string_view text) {
    std::string result;
    bool inRun = false;
    for (const char c : text) {
        const bool isSpace = std::string_view(" \t\n\v\f\r").find(c) != std::string_view::npos;
        if (!isSpace || !inRun) result += isSpace ? ' ' : c;
        inRun = isSpace;
    }
    return result;
}

std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    if (what.empty()) return text;
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

Color HexToRGBA(std::string_view hex) {
    const auto channel = [&](size_t i) {
        uint8_t value = 0;
        const auto pair = hex.substr(std::min(i * 2, hex.size()), 2);
        const auto end = pair.data() + pair.size();
        if (pair.size() < 2 || std::from_chars(pair.data(), end, value, 16).ptr != end)
            throw std::invalid_argument("No colour: " + std::string(hex));
        return float(value) / 255;
    };
    return {channel(0), channel(1), channel(2), channel(3)};
}
