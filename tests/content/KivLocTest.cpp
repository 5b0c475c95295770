/*
 * Checks the texts of the game: reading language files, looking up tokens, formatting time spans
 * and choosing a language for a device. The language files are written into a temporary content
 * folder first, and ChangeLanguage then makes them current. Lookups go from server texts to the
 * file of the language, then to English, and end at the token itself. The listener and the current
 * language are static state that the steps of the long case share, so their order matters.
 */
#include "content/KivLoc.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "engine/core/Files.hpp"
#include "tests/TempContent.hpp"
#include <doctest/doctest.h>

static std::vector<eKivLocLanguage> heard;
// A plain function, so that the same address can be given to Add and later to Remove.
static void Hear(eKivLocLanguage language) { heard.push_back(language); }

static const char* const ENGLISH = "token;text\n"
                                   "date_time_years_short;{YEARS}y\ndate_time_days_short;{DAYS}d\n"
                                   "date_time_hours_short;{HOURS}h\ndate_time_minutes_short;{MINUTES}m\n"
                                   "date_time_seconds;{TIME}s\ndate_time_less_than_aminute;soon\n"
                                   "datetime_days_left_plural;{DAYS} days\n"
                                   "tip_a;A\ntip_a_m;A touch\ntip_a_pc;A click\ntip_b;B\ntipsy;C\n";

TEST_CASE("a line of a language file is one token, one delimiter and a text") {
    // The header and the blank line are skipped, and a written backslash-n becomes a line break.
    // "b;" is a valid empty text, while "c;one;two" and "d" are dropped for having two delimiters
    // and none. Of the two lines for e the later one wins.
    const auto table =
        KivLoc::ParseSingleCSV("token;text\n\na;first\\nsecond\nb;\nc;one;two\nd\ne;old\ne;new", {}, true);
    CHECK(table == KivLoc::Table{{"a", "first\nsecond"}, {"b", ""}, {"e", "new"}});
    CHECK(KivLoc::ParseSingleCSV("token;text", {}, true).empty());
}

TEST_CASE("texts of a language, of English, and of none") {
    const TempContent folder;
    Files::Write(KivLoc::GetLanguagePath(eKivLocLanguage::English), ENGLISH);
    Files::Write(KivLoc::GetLanguagePath(eKivLocLanguage::French), "token;text\ntip_a;Un\n");
    KivLoc::OnLocalizationChanged.Add(&Hear);

    KivLoc::ChangeLanguage(eKivLocLanguage::English);
    KivLoc::ChangeLanguage(eKivLocLanguage::French);
    // The change to English before it was not reported, though the listener was already added.
    CHECK(heard == std::vector{eKivLocLanguage::French});
    CHECK(KivLoc::GetText("tip_a") == "Un");
    CHECK(KivLoc::GetText("tip_b") == "B");
    CHECK(KivLoc::GetText("nowhere") == "nowhere");
    CHECK(KivLoc::GetText("") == "");

    // A published language reaches the players who already read it.
    KivLoc::SetLocalizationFilesFromServer({{eKivLocLanguage::French, "token;text\ntip_a;Deux\n"}});
    CHECK(KivLoc::GetText("tip_a") == "Deux");
    KivLoc::SetLocalizationFilesFromServer({});   // and one that is withdrawn leaves them
    CHECK(KivLoc::GetText("tip_a") == "Un");

    KivLoc::ChangeLanguage(eKivLocLanguage::English);
    KivLoc::SetTokenReplacement("tip_a", "tip_a_pc");
    CHECK(KivLoc::GetTextPT("tip_a") == "A click");
    // The replacement acts on GetTextPT alone; GetText keeps giving the token's own text.
    CHECK(KivLoc::GetText("tip_a") == "A");
    std::vector<std::string> tips;
    CHECK(KivLoc::GetTokensBeginningWith("tip_", tips));
    // The variants ending in _m and _pc are left out, and tipsy does not match because of the
    // underscore.
    CHECK(tips == std::vector<std::string>{"tip_a", "tip_b"});

    struct Case {
        double seconds;
        const char *condensed, *coarse, *clock, *days, *left;
    };
    constexpr double DAY = 86400;
    // The formats round differently. 3723 seconds are 1 hour, 2 minutes and 3 seconds: condensed
    // rounds the minutes up to "1h 03m", coarse cuts down to "1h". One second past two days is "3
    // days" in the days column but "2 days" in the left one. The clock never turns hours into
    // days, so 366 days read 8784:00:00.
    const Case cases[] = {
        {-0.5, "0s", "soon", "00", "00", "00"},
        {0, "0s", "soon", "0:00", "0:00", "0:00"},
        {300, "5m", "5m", "5:00", "5:00", "5:00"},
        {307, "5m 7s", "5m", "5:07", "5:07", "5:07"},
        {3723, "1h 03m", "1h", "1:02:03", "1:02:03", "1:02:03"},
        {7200, "2h", "2h", "2:00:00", "2:00:00", "2:00:00"},
        {7201, "2h 01m", "2h", "2:00:01", "2:00:01", "2:00:01"},
        {DAY - 1, "23h 60m", "23h", "23:59:59", "23:59:59", "23:59:59"},
        {DAY, "24h", "1d", "24:00:00", "24:00:00", "1d"},
        {2 * DAY - 1, "47h 60m", "1d", "47:59:59", "47:59:59", "1d 23h"},
        {2 * DAY, "48h", "2d", "48:00:00", "2 days", "2 days"},
        {2 * DAY + 1, "48h 01m", "2d", "48:00:01", "3 days", "2 days"},
        {366 * DAY, "8784h", "1y", "8784:00:00", "366 days", "366 days"},
        {366.5 * DAY, "8796h", "1y 1d", "8796:00:00", "367 days", "366 days"},
    };
    for (const Case& c : cases) {
        CAPTURE(c.seconds);
        // The span is built from milliseconds, which keeps the half second of the first case.
        const TimeSpan span{int64_t(c.seconds * 1000)};
        CHECK(KivLoc::ToCondensedHMSLeftString(span) == c.condensed);
        CHECK(KivLoc::LocalizedFormattedSpan(span) == c.coarse);
        CHECK(ToHMSTimeLeftString(span) == c.clock);
        CHECK(ToDayLeftTimeString(span) == c.days);
        CHECK(ToTimeLeftString(span) == c.left);
    }
    // The event is static, so without this later language changes would go on filling heard.
    KivLoc::OnLocalizationChanged.Remove(&Hear);
}

TEST_CASE("the language of the device") {
    // Encoding and region may follow the language. The region matters for zh, where TW gives no
    // match, but HK does not stop en from being English.
    const std::pair<const char*, std::optional<eKivLocLanguage>> cases[] = {
        {"pt_BR.UTF-8", eKivLocLanguage::Portuguese},
        {"zh-Hans", eKivLocLanguage::Chinese},
        {"zh_TW", std::nullopt},
        {"en_HK.UTF-8", eKivLocLanguage::English},
        {"nl", std::nullopt},
        {"C", std::nullopt}};
    for (const auto& [device, language] : cases) CHECK(KivLoc::GetAvailableLanguage(device) == language);
}

TEST_CASE("values for a line come in pairs") {
    std::string line = "{A} and {B} and {A}";
    // Replace returns the new line and changes every occurrence, so {A} is filled in twice by one
    // token.
    for (const auto& token : KivLocSubStringToken::CreateFromStringPairs({"{A}", "1", "{B}", "2"}))
        line = token.Replace(line);
    CHECK(line == "1 and 2 and 1");
    // An odd count gives no tokens at all, not even the complete first pair.
    CHECK(KivLocSubStringToken::CreateFromStringPairs({"{A}", "1", "{B}"}).empty());
}
