#pragma once
#include "engine/core/Math.hpp"
#include <string>
#include <string_view>

inline bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
inline bool StartsWithFast(std::string_view text, std::string_view prefix) {
    return text.starts_with(prefix);
}
inline bool EndsWithFast(std::string_view text, std::string_view postfix) { return text.ends_with(postfix); }
inline std::string_view OrDefault(std::string_view text, std::string_view otherwise) {
    return text.empty() ? otherwise : text;
}

std::string_view GetPostfix(std::string_view text);     // behind the last "_", or all of it: Icon_12 gives 12
int GetPostfixValue(std::string_view text);             // that as a number, 0 when it is none
std::string RemoveWhitespaces(std::string_view text);   // each run of white space becomes one blank

std::string Replaced(std::string text, std::string_view what, std::string_view with);   // every occurrence

Color HexToRGBA(std::string_view hex);   // RRGGBBAA; anything else throws std::invalid_argument
