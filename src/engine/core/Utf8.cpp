#include "engine/core/Utf8.hpp"

namespace {

// First bytes of longer characters, how many follow, and what the second one may be.
struct Lead {
    uint8_t from, to, more, secondFrom, secondTo;
};

}   // namespace

constexpr Lead LEADS[] = {
    {0xC2, 0xDF, 1, 0x80, 0xBF},   // two bytes
    {0xE0, 0xE0, 2, 0xA0, 0xBF},   // below: longer than needed
    {0xE1, 0xEC, 2, 0x80, 0xBF},   // three bytes
    {0xED, 0xED, 2, 0x80, 0x9F},   // above: surrogates
    {0xEE, 0xEF, 2, 0x80, 0xBF},   // three bytes
    {0xF0, 0xF0, 3, 0x90, 0xBF},   // below: longer than needed
    {0xF1, 0xF3, 3, 0x80, 0xBF},   // four bytes
    {0xF4, 0xF4, 3, 0x80, 0x8F},   // above: no characters
};

char32_t Utf8::Next(std::string_view text, size_t& at) {
    const uint8_t first = uint8_t(text[at++]);
    if (first < 0x80) return first;
    for (const Lead& lead : LEADS) {
        if (first < lead.from || first > lead.to) continue;
        char32_t character = first & (0x3F >> lead.more);
        for (int i = 0; i < lead.more; ++i, ++at) {
            const uint8_t byte = at < text.size() ? uint8_t(text[at]) : 0;
            if (byte < (i ? 0x80 : lead.secondFrom) || byte > (i ? 0xBF : lead.secondTo)) return REPLACEMENT;
            character = character << 6 | (byte & 0x3F);
        }
        return character;
    }
    return REPLACEMENT;
}

void Utf8::Append(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += char(c);
        return;
    }
    if (c < 0x800) {
        text += char(0xC0 | c >> 6);
    } else {
        if (c < 0x10000) {
            text += char(0xE0 | c >> 12);
        } else {
            text += char(0xF0 | c >> 18);
            text += char(0x80 | (c >> 12 & 0x3F));
        }
        text += char(0x80 | (c >> 6 & 0x3F));
    }
    text += char(0x80 | (c & 0x3F));
}

std::string Utf8::Repaired(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    for (size_t at = 0; at < bytes.size();) Append(text, Next(bytes, at));
    return text;
}
