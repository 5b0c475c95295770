/*
 * Finds the marks in brackets within a text. Read judges a single place, and a length of 0 means
 * that no mark begins there; Skip repeats it until then, and Strip copies the bytes between the
 * marks.
 */
#include "engine/text/Markup.hpp"

static int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

// Takes digits in pairs, so their number must be even; "80" gives 128 / 255.
static bool ReadHex(std::string_view digits, float* bytes) {
    for (size_t i = 0; i < digits.size(); i += 2) {
        const int high = HexDigit(digits[i]), low = HexDigit(digits[i + 1]);
        if (high < 0 || low < 0) return false;
        *bytes++ = float(high * 16 + low) / 255;
    }
    return true;
}

Markup::Tag Markup::Read(std::string_view text, size_t at) {
    if (at >= text.size() || text[at] != '[') return {};
    // Eight digits and the closing bracket are the longest rest of a mark.
    const std::string_view rest = text.substr(at + 1, 9);
    const size_t end = rest.find(']');
    if (end == std::string_view::npos) return {};
    const std::string_view word = rest.substr(0, end);
    const int length = int(end) + 2;
    if (word == "-") return {eTag::ColorEnd, length};
    if (word == "S") return {eTag::Strike, length};
    if (word == "/S") return {eTag::StrikeEnd, length};
    // Six digits leave the fourth value alone, so their colour is opaque.
    float bytes[4] = {0, 0, 0, 1};
    if (word.size() == 2 && ReadHex(word, bytes)) return {eTag::Alpha, length, {1, 1, 1, bytes[0]}};
    if ((word.size() == 6 || word.size() == 8) && ReadHex(word, bytes)) {
        return {eTag::Color, length, {bytes[0], bytes[1], bytes[2], bytes[3]}};
    }
    return {};
}

size_t Markup::Skip(std::string_view text, size_t at) {
    while (const int length = Read(text, at).length) at += size_t(length);
    return at;
}

std::string Markup::Strip(std::string_view text) {
    std::string result;
    for (size_t i = Skip(text, 0); i < text.size(); i = Skip(text, i + 1)) result += text[i];
    return result;
}
