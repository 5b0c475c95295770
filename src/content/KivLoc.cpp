/*
 * Finds the texts of the game by token and language, and builds texts for time spans from them.
 * Lookups go through GetAllText, which parses a language when it is first needed, from the
 * server's text if there is one and else from the packaged file, and keeps the table. New server
 * files clear the kept tables, so that the next lookup parses again. ChangeLanguage loads the
 * table, switches, and then tells the definitions and the listeners.
 */
#include "content/KivLoc.hpp"
#include "content/KivDefinition.hpp"
#include "core/KivLogger.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Files.hpp"
#include "engine/text/FontFace.hpp"

constexpr char DELIMITER = ';';

static std::unordered_map<eKivLocLanguage, std::string> serverFiles;
// GetAllText returns references into this map. Loading another language leaves them valid, but
// SetLocalizationFilesFromServer ends them.
static std::unordered_map<eKivLocLanguage, KivLoc::Table> parsed;
static std::unordered_map<std::string, std::string> replacements;

static const std::string* Find(const KivLoc::Table& table, std::string_view token) {
    const auto found = table.find(token);
    return found == table.end() ? nullptr : &found->second;
}

std::string KivLoc::GetText(std::string_view token, eKivLocLanguage language) {
    if (token.empty()) return "";
    // A token with an empty text counts as found, so English is not asked for it.
    if (const std::string* text = Find(GetAllText(language), token)) return *text;
    if (const std::string* text = Find(GetAllText(eKivLocLanguage::English), token)) return *text;
    return std::string(token);
}

std::string KivLoc::GetTextPT(std::string_view token) {
    const auto replacement = replacements.find(std::string(token));
    // Replacements are not chained: the replacement is looked up as a text token directly.
    return GetText(replacement == replacements.end() ? token : replacement->second);
}

void KivLoc::SetTokenReplacement(std::string token, std::string replacement) {
    replacements[std::move(token)] = std::move(replacement);
}

const KivLoc::Table& KivLoc::GetAllText(eKivLocLanguage language) {
    LoadLanguageFile(language);
    return parsed[language];
}

bool KivLoc::GetTokensBeginningWith(std::string_view prefix, std::vector<std::string>& tokens) {
    const size_t before = tokens.size();
    const Table& table = GetAllText(currentLanguage);
    // The table is sorted, so tokens with the prefix stand together: the loop starts at the first
    // possible one and stops at the first that differs.
    for (auto i = table.lower_bound(prefix); i != table.end() && i->first.starts_with(prefix); ++i)
        if (!EndsWithFast(i->first, "_pc") && !EndsWithFast(i->first, "_m")) tokens.push_back(i->first);
    // The caller's list is not cleared, so the answer compares sizes instead of asking whether it
    // is empty.
    return tokens.size() > before;
}

// Read in both directions: from the device's code to a language, and from a language to the code
// that FontFace gets.
constexpr std::pair<const char*, eKivLocLanguage> CODES[] = {
    {"en", eKivLocLanguage::English},   {"fr", eKivLocLanguage::French},   {"it", eKivLocLanguage::Italian},
    {"de", eKivLocLanguage::German},    {"es", eKivLocLanguage::Spanish},  {"zh", eKivLocLanguage::Chinese},
    {"ko", eKivLocLanguage::Korean},    {"ja", eKivLocLanguage::Japanese}, {"ru", eKivLocLanguage::Russian},
    {"pt", eKivLocLanguage::Portuguese}};

void KivLoc::ChangeLanguage(eKivLocLanguage language) {
    if (language == currentLanguage) return;
    LoadLanguageFile(language);
    // Has to be set before the notifications below, because GetText without a language reads it.
    currentLanguage = language;
    for (const auto& [code, known] : CODES)
        if (known == language) FontFace::language = code;
    KivDefinition::NotifyLOCChanged();
    OnLocalizationChanged(language);
}

std::optional<eKivLocLanguage> KivLoc::GetAvailableLanguage(std::string_view systemLanguage) {
    // Cuts off region and script: "pt_BR" becomes "pt", while a plain "de" stays whole. The script
    // is then sought in the full name, so "zh-Hans" is Chinese and "zh-Hant" gives none.
    const auto code = systemLanguage.substr(0, systemLanguage.find_first_of("_-."));
    // Our Chinese is written in the simplified characters.
    for (const char* traditional : {"TW", "HK", "MO", "Hant"})
        if (code == "zh" && systemLanguage.find(traditional) != systemLanguage.npos) return std::nullopt;
    for (const auto& [known, language] : CODES)
        if (code == known) return language;
    return std::nullopt;
}

void KivLoc::LoadLanguageFile(eKivLocLanguage language, bool reload) {
    if (!reload && parsed.contains(language)) return;
    // Creates the entry before anything is read. A missing file therefore leaves an empty table
    // and is logged once, not at each lookup, until a reload or new server files.
    Table& table = parsed[language];
    const auto fromServer = serverFiles.find(language);
    if (fromServer != serverFiles.end()) {
        table = ParseSingleCSV(fromServer->second, language, true);
        return;
    }
    table.clear();
    try {
        table = ParseSingleCSV(Files::ReadText(GetLanguagePath(language)), language, true);
    } catch (const FileError&) {
        KivLogger::LogError("[KivLoc] Language file not found {0}", language);
    }
}

std::string KivLoc::GetLanguagePath(eKivLocLanguage language) {
    return Formatted("{0}/{1}.csv", Files::StreamingFolder(), language);
}

KivLoc::Table KivLoc::ParseSingleCSV(std::string_view text, eKivLocLanguage language, bool unescape) {
    Table table;
    int number = 0;   // of the line; empty ones do not count
    for (size_t start = 0, end; start < text.size(); start = end + 1) {
        // A last line without a line break ends at the text's end, which also ends the loop.
        end = std::min(text.find('\n', start), text.size());
        const auto line = text.substr(start, end - start);
        if (line.empty() || ++number == 1) continue;
        const size_t delimiter = line.find(DELIMITER);
        // Exactly one delimiter is allowed, so a text cannot contain a semicolon itself: "a;b;c"
        // is logged and skipped, and the other lines still count.
        if (delimiter == line.npos || line.find(DELIMITER, delimiter + 1) != line.npos) {
            KivLogger::LogError(
                "[KivLoc] Error parsing language {0}, line {1} is not split correctly for delimiter {2}",
                language, number, std::string_view(&DELIMITER, 1));
            continue;
        }
        std::string value(line.substr(delimiter + 1));
        if (unescape) value = Replaced(std::move(value), "\\n", "\n");
        // When a token appears twice, the later line wins.
        table.insert_or_assign(std::string(line.substr(0, delimiter)), std::move(value));
    }
    return table;
}

void KivLoc::SetLocalizationFilesFromServer(std::unordered_map<eKivLocLanguage, std::string> files) {
    serverFiles = std::move(files);
    parsed.clear();   // also those that the server no longer has
}

static std::string WithNumber(std::string_view token, std::string_view place, const TextOf& number,
                              std::string_view format = {}) {
    std::string digits;
    number.AppendTo(digits, format);
    return Replaced(KivLoc::GetText(token), place, digits);
}

std::string KivLoc::ToCondensedHMSLeftString(TimeSpan span) {
    const int64_t hours = span.WholeSeconds() / 3600, seconds = span.WholeSeconds() % 60;
    int64_t minutes = span.WholeSeconds() / 60 % 60;
    // Below an hour the seconds are shown: 307 seconds give 5 minutes and 7 seconds, 300 give the
    // minutes alone, and 0 still gives the seconds text with a 0.
    if (hours < 1) {
        std::string text;
        if (minutes > 0) {
            text = WithNumber("date_time_minutes_short", "{MINUTES}", minutes);
            if (seconds < 1) return text;
            text += ' ';
        }
        return text + WithNumber("date_time_seconds", "{TIME}", seconds);
    }
    const std::string text = WithNumber("date_time_hours_short", "{HOURS}", hours);
    if (seconds > 0) ++minutes;
    if (minutes < 1) return text;
    return text + ' ' + WithNumber("date_time_minutes_short", "{MINUTES}", minutes, "D2");
}

std::string KivLoc::LocalizedFormattedSpan(TimeSpan span) {
    const double days = span.TotalDays();
    const int64_t seconds = span.WholeSeconds();
    // 800 days leave a rest of 70, and (800 - 70) / 365 gives 2 years. Exactly 365 days are still
    // shown as days. The division is rounded because the cast would cut a result just below a
    // whole number.
    if (days > 365) {
        const double rest = std::fmod(days, 365);
        const std::string text =
            WithNumber("date_time_years_short", "{YEARS}", int64_t(std::round((days - rest) / 365)));
        // A rest of up to one day is dropped, so 366 days show as one year.
        return rest > 1 ? text + ' ' + WithNumber("date_time_days_short", "{DAYS}", int64_t(rest)) : text;
    }
    if (days >= 1) return WithNumber("date_time_days_short", "{DAYS}", int64_t(days));
    if (seconds >= 3600) return WithNumber("date_time_hours_short", "{HOURS}", seconds / 3600);
    if (seconds >= 60) return WithNumber("date_time_minutes_short", "{MINUTES}", seconds / 60);
    return GetText("date_time_less_than_aminute");
}

bool KivLoc::LanguageShouldUseDynamicFont(eKivLocLanguage language) {
    // Relies on the order of the enum: a language placed between Chinese and Russian is included.
    return language >= eKivLocLanguage::Chinese && language <= eKivLocLanguage::Russian;
}

std::string TextWith(std::string_view token, std::string_view placeholder, std::string_view value) {
    return Replaced(KivLoc::GetText(token), placeholder, value);
}

std::string GetLocalizedLanguageName(eKivLocLanguage language) {
    // The enum's number is part of the token, so renumbering the languages means renaming these
    // tokens in the text files.
    return KivLoc::GetText(Formatted("ui_common_language_token_{0}", int(language)));
}

std::string GetLocalizedGlobalLanguageName(eKivLocLanguage language) {
    return KivLoc::GetText(Formatted("ui_global_language_token_{0}", int(language)));
}

std::string KivLocSubStringToken::Replace(std::string line) const {
    return Replaced(std::move(line), token, value);
}

std::vector<KivLocSubStringToken>
KivLocSubStringToken::CreateFromStringPairs(const std::vector<std::string>& texts) {
    std::vector<KivLocSubStringToken> tokens;
    // Checked first because the loop reads two texts per step and would run past the end of an odd
    // list.
    if (texts.size() % 2 != 0) {
        KivLogger::LogError("Uneven number of arguments passed to substring token creator");
        return tokens;
    }
    for (size_t i = 0; i < texts.size(); i += 2) tokens.push_back({texts[i], texts[i + 1]});
    return tokens;
}
