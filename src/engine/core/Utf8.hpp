#pragma once
#include <string>
#include <string_view>

// Texts are UTF-8. Bytes that are none read as U+FFFD, one for each broken sequence.
struct Utf8 {
    static constexpr char32_t REPLACEMENT = 0xFFFD;

    static char32_t Next(std::string_view text, size_t& at);   // at < text.size(); moves behind the character
    static void Append(std::string& text, char32_t character);
    // The same text with every broken sequence replaced.
    static std::string Repaired(std::string_view bytes);
};
