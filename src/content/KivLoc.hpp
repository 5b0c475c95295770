#pragma once
#include "content/Language.hpp"
#include "core/Event.hpp"
#include "engine/core/DateTime.hpp"
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

// Every text that players read, by its token.
struct KivLoc {
    using Table = std::map<std::string, std::string, std::less<>>;   // text by token

    static inline eKivLocLanguage currentLanguage = eKivLocLanguage::English;
    static inline Event<eKivLocLanguage> OnLocalizationChanged;

    // A text that the language lacks is shown in English, and one that is nowhere as its token.
    static std::string GetText(std::string_view token) { return GetText(token, currentLanguage); }
    static std::string GetText(std::string_view token, eKivLocLanguage language);
    // The variant for this platform, if the token has one.
    static std::string GetTextPT(std::string_view token);
    static void SetTokenReplacement(std::string token, std::string replacement);

    static const Table& GetAllText(eKivLocLanguage language);
    // Appends the current language's tokens, platform variants left out; answers whether there were any.
    static bool GetTokensBeginningWith(std::string_view prefix, std::vector<std::string>& tokens);

    static void ChangeLanguage(eKivLocLanguage language);
    // None when the game does not speak the device's language, "pt_BR" or "zh-Hans".
    static std::optional<eKivLocLanguage> GetAvailableLanguage(std::string_view systemLanguage);

    static void LoadLanguageFile(eKivLocLanguage language, bool reload = false);
    static std::string GetLanguagePath(eKivLocLanguage language);
    // A header, then lines of "token;text". The two characters \n stand for a line break in the text.
    static Table ParseSingleCSV(std::string_view text, eKivLocLanguage language, bool unescape);
    // Newer texts, which replace the packaged ones of their languages from the next request on.
    static void SetLocalizationFilesFromServer(std::unordered_map<eKivLocLanguage, std::string> files);

    static std::string ToCondensedHMSLeftString(TimeSpan span);   // 5m 7s, 2h 01m
    static std::string LocalizedFormattedSpan(TimeSpan span);     // its largest unit; years with their days

    static bool UsesDynamicFont() { return LanguageShouldUseDynamicFont(currentLanguage); }
    // Whether it is written in other letters than the Latin ones.
    static bool LanguageShouldUseDynamicFont(eKivLocLanguage language);
};

// A text with a value in its place: TextWith("quest_ends_in", "{TIMESPAN}", "2 h").
std::string TextWith(std::string_view token, std::string_view placeholder, std::string_view value);

std::string GetLocalizedLanguageName(eKivLocLanguage language);         // in the current language
std::string GetLocalizedGlobalLanguageName(eKivLocLanguage language);   // as its speakers call it

// Puts a value into a localised line.
struct KivLocSubStringToken {
    std::string token, value;

    std::string Replace(std::string line) const;
    // From token, value, token, value ...; an odd number of texts is logged and gives none.
    static std::vector<KivLocSubStringToken> CreateFromStringPairs(const std::vector<std::string>& texts);
};
