/*
 * Compares repaired texts with the expected ones, byte by byte.
 */
#include "engine/core/Utf8.hpp"
#include <doctest/doctest.h>

TEST_CASE("broken UTF-8 is replaced, whole characters stay") {
    struct Case {
        std::string_view what;
        std::string_view bytes, text;
    };
    // A character cut off after a valid beginning gives one sign for its bytes together. Where the
    // second byte can never follow the first, as in C0 AF or ED A0, the bytes are replaced one by
    // one.
    const Case cases[] = {
        {"one to four bytes", "a\u00e9\u20ac\U0001F600", "a\u00e9\u20ac\U0001F600"},
        {"cut at the end", "a\xF0\x9F\x98", "a\uFFFD"},
        {"cut before another character", "\xE2\x82z", "\uFFFDz"},
        {"lone continuation", "\x80z", "\uFFFDz"},
        {"overlong slash", "\xC0\xAF", "\uFFFD\uFFFD"},
        {"surrogate", "\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},
        {"above the last character", "\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        CHECK(Utf8::Repaired(c.bytes) == c.text);
    }
}
