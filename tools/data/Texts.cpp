/*
 * Loads one CSV file of texts for each language, compares each with the English one and writes
 * them out again in a plain form. The constructor runs Read, then CompareWithEnglish, then drops
 * the lines that only say that a word stays. What is wrong in a line goes into the caller's list
 * of problems and does not stop the loading. Has and Tokens answer from the English table alone.
 */
#include "Texts.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Type.hpp"
#include <set>

constexpr char DELIMITER = ';';
constexpr std::string_view AS_IN_ENGLISH = "=";   // tells a word that stays from a forgotten one

// Takes the enum's values by position, so the number of a language has to be its place in that
// list.
std::string NameOf(eKivLocLanguage language) {
    return std::string(TypeOf<eKivLocLanguage>().values[size_t(language)].name);
}

Texts::Texts(const std::string& folder, Problems& problems) {
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        const auto language = eKivLocLanguage(i);
        const std::string path = folder + "/" + NameOf(language) + ".csv";
        tables[language] = Read(path, problems);
        // English has to be loaded by now, as the comparison gets its table with at, which throws
        // when there is none. The lines with "=" are dropped only afterwards: while they are
        // there, their tokens count as translated.
        CompareWithEnglish(language, path, problems);
        std::erase_if(tables[language], [](const auto& line) { return line.second == AS_IN_ENGLISH; });
    }
}

Texts::Table Texts::Read(const std::string& path, Problems& problems) {
    Table table;
    const std::string text = Files::ReadText(path);
    int number = 0;
    for (size_t start = 0, end; start < text.size(); start = end + 1) {
        // A last line without a line break ends at the size of the text.
        end = std::min(text.find('\n', start), text.size());
        const std::string line = text.substr(start, end - start);
        ++number;
        if (line.empty() || line[0] == '#') continue;
        const auto refuse = [&](const std::string& why) {
            problems.push_back(path + ":" + std::to_string(number) + ": " + why);
        };
        if (std::count(line.begin(), line.end(), DELIMITER) != 1) {
            refuse("a line is a token, one \";\" and its text");
            continue;
        }
        const size_t delimiter = line.find(DELIMITER);
        const std::string token = line.substr(0, delimiter), value = line.substr(delimiter + 1);
        // These three are reported, but the line still goes into the table, except for a repeated
        // token, where emplace keeps the first text.
        if (value.empty()) refuse(token + " has no text");
        if (line.back() == '\r' || line.back() == ' ') refuse(token + " ends with a blank");
        if (!table.emplace(token, value).second) refuse(token + " is here twice");
    }
    return table;
}

// The places like {NAME} that the game fills.
static std::multiset<std::string> Places(const std::string& text) {
    // A multiset, so the number of each place counts but not the order: "{A} hits {B}" matches
    // "{B} by {A}", while "{A}{A}" does not match "{A}".
    std::multiset<std::string> places;
    for (size_t start = text.find('{'); start != text.npos; start = text.find('{', start + 1))
        places.insert(text.substr(start, text.find('}', start) - start + 1));
    return places;
}

void Texts::CompareWithEnglish(eKivLocLanguage language, const std::string& path, Problems& problems) const {
    const Table& english = tables.at(eKivLocLanguage::English);
    for (const auto& [token, text] : tables.at(language)) {
        const auto original = english.find(token);
        if (original == english.end())
            problems.push_back(path + ": " + token + " is missing in English");
        else if (text != AS_IN_ENGLISH && Places(text) != Places(original->second))
            problems.push_back(path + ": " + token + " must have the same {PLACES} as \"" + original->second +
                               "\"");
    }
    for (const auto& [token, text] : english)
        if (!tables.at(language).contains(token))
            problems.push_back(path + ": " + token + " is not translated; write \"=\" for a text that stays");
}

std::vector<std::string> Texts::Tokens() const {
    std::vector<std::string> tokens;
    for (const auto& [token, text] : tables.at(eKivLocLanguage::English)) tokens.push_back(token);
    return tokens;
}

std::string Texts::Write(eKivLocLanguage language) const {
    std::string text = "token;text\n";
    for (const auto& [token, value] : tables.at(language)) text += token + DELIMITER + value + '\n';
    return text;
}
