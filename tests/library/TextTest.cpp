/*
 * Checks how values become text and how text is read back: format placeholders, the number and
 * date styles of the languages, digits at the end of names, colours, and enciphered strings.
 * Formatted always writes the same form, whatever the current language, while ToCommaString,
 * PlusMinusString, GetDateString and Localized follow KivLoc::currentLanguage. The first test
 * therefore relies on English being set.
 */
#include "content/KivLoc.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringCipher.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

enum class eMood { Calm, Wild_Party };
KV_ENUM(eMood, Calm, Wild_Party)

TEST_CASE("numbers in texts have the form that was asked for") {
    // Placeholders without an argument and single braces stay as they are, and doubled braces
    // become one. Halves round away from zero by their decimal digits: 0.145 gives 0.15, although
    // the stored double is slightly smaller. A value that rounds to zero loses its minus sign.
    const std::pair<std::string, const char*> cases[] = {
        {Formatted("{0}"), "{0}"},   // no arguments: untouched
        {Formatted("{1} of {0}, {2}", 3, "two", true), "two of 3, True"},
        {Formatted("{{{0}}} {5} {", eMood::Wild_Party), "{Wild_Party} {5} {"},
        {Formatted("{0} {1}", 0.1f + 0.2f, 1e-3), "0.3 0.001"},
        {Formatted("{0:n0} {1:n0} {2:n0}", 999, -1234567, 18446744073709551615u),
         "999 -1,234,567 18,446,744,073,709,551,615"},
        {Formatted("{0:N2} {1:F1} {2:0.00}", 1234.5, 1234.5f, 0), "1,234.50 1234.5 0.00"},
        {Formatted("{0:0.#} {1:0.#} {2:0.0}", 2.0, 2.25, 9.96f), "2 2.3 10.0"},
        {Formatted("{0:0.00} {1:n0} {2:0.0}", 0.145, 2.5, -0.04), "0.15 3 0.0"},
        {Formatted("{0:P0} {1:P1}", 0.125f, 0.1234), "13% 12.3%"},
        {Formatted("{0:D2}:{1:D2} {2:X2}", 7, 123, 10), "07:123 0A"},
        {ToCommaString(-1500), "-1,500"},
        {PlusMinusString(0), "+0"},
        {PlusMinusString(-1500), "-1,500"},
        {RGBAHex({1, 0.5f, 0, 1}), "FF8000FF"},
        {KivUtils::ToStringIdName(7, ""), "Id: 7 (<unnamed>)"},
    };
    for (const auto& [text, expected] : cases) CHECK(text == expected);
}

TEST_CASE("players read numbers and dates as their language writes them") {
    using enum eKivLocLanguage;
    struct Case {
        eKivLocLanguage language;
        const char *coins, *balance, *share, *day;
    };
    const Case cases[] = {
        {English, "1,250", "-1,234,567", "3.5%", "12.30.2025"},
        {German, "1.250", "-1.234.567", "3,5\u00A0%", "30.12.2025"},
        {French, "1\u00A0250", "-1\u00A0234\u00A0567", "3,5\u00A0%", "30/12/2025"},
        {Spanish, "1250", "-1.234.567", "3,5\u00A0%", "30/12/2025"},
        {Japanese, "1,250", "-1,234,567", "3.5%", "2025/12/30"},
        {Korean, "1,250", "-1,234,567", "3.5%", "2025. 12. 30."},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.coins));
        KivLoc::currentLanguage = c.language;
        CHECK(ToCommaString(1250) == c.coins);
        CHECK(PlusMinusString(-1234567) == c.balance);
        CHECK(Localized(Formatted("{0:P1}", 0.035)) == c.share);
        CHECK(SerializableDateTime{2025, Month::December, 30}.GetDateString() == c.day);
        CHECK(Formatted("{0:n0}", 1250) == "1,250");   // of a log
    }
    KivLoc::currentLanguage = English;
}

TEST_CASE("numbers at the end of names") {
    CHECK(GetPostfixValue("Icon_12") == 12);
    CHECK(GetPostfixValue("Icon_12b") == 0);
    CHECK(GetPostfixValue("12") == 12);
    CHECK(GetPostfixValue("Icon_") == 0);
    // Each run of whitespace shrinks to one space and isn't removed altogether, not even at the
    // ends.
    CHECK(RemoveWhitespaces("  a \t b\n") == " a b ");
    CHECK(HexToRGBA("ff000080").a == doctest::Approx(128 / 255.0));
    CHECK_THROWS_AS(HexToRGBA("ff00"), std::invalid_argument);
    // This has the right length of eight characters, so only the check of each digit can reject
    // it.
    CHECK_THROWS_AS(HexToRGBA("ff00 000"), std::invalid_argument);
}

TEST_CASE("enciphered texts are read by other builds") {
    const CipherSettings other{"devPass01", "devSalt01",
                               "devInitVector016"};   // made with independent tools:
    CHECK(EncryptString(R"({"items":[]})", other) == "pHV+i+Xv/ye85+NCEyfwzA==");

    const std::string texts[] = {"", "sixteen letters.", "seventeen letters", "Grüße 🐉",
                                 std::string("a\0b", 3)};
    for (const std::string& text : texts) {
        const std::string sealed = EncryptString(text);
        // Texts are filled up to whole blocks of 16 bytes, and a full block gets no extra one: 16
        // bytes give 24 Base64 characters, 17 give 44, and an empty text stays empty.
        CHECK(sealed.size() == ((text.size() + 15) / 16 * 16 + 2) / 3 * 4);
        CHECK(DecryptString(sealed) == text);
    }
    // Zeros at the end can't be told from the filling, so they are lost. A zero inside a text
    // survives, as "a\0b" shows.
    CHECK(DecryptString(EncryptString(std::string("end\0\0", 5))) == "end");
    CHECK_NOTHROW(
        DecryptString(EncryptString("of another build", other)));   // garbled, as nothing vouches for it
    CHECK_THROWS_AS(DecryptString("no Base64!"), CipherError);
    // This is valid Base64, but 20 bytes aren't a whole number of blocks.
    CHECK_THROWS_AS(DecryptString(Cipher::ToBase64(Bytes(20))), CipherError);
}
