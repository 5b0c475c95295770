/*
 * Reads bars of text into events whose times are fractions of their bar, from 0 to 1. Add joins
 * the words of a line, splits them at the bar signs and gives each bar its own list, which
 * ReadWords fills, calling itself for brackets.
 */
#include "Pattern.hpp"
#include <algorithm>

// Words are parted by blanks; what stands in [brackets] is one word.
static std::vector<std::string> Words(const std::string& text) {
    std::vector<std::string> words(1);
    int depth = 0;
    for (const char c : text) {
        if (c == '[') ++depth;
        if (c == ' ' && depth == 0)
            words.emplace_back();
        else
            words.back() += c;
        if (c == ']') --depth;
    }
    // Several blanks in a row, or one at the end, leave empty words behind.
    std::erase(words, "");
    return words;
}

// Words share their time equally, and so do those within brackets.
static void ReadWords(const RecipeLine& line, const std::string& text, double start, double end,
                      std::vector<Event>& events) {
    const std::vector<std::string> words = Words(text);
    // In "c4 [e4 g4] - ." each word gets a quarter: e4 lasts from 0.25 to 0.375, g4 from 0.375
    // until the hold stretches it to 0.75, and the rest fills what remains.
    const double share = (end - start) / double(words.size());
    for (const std::string& word : words) {
        end = start + share;
        if (word[0] == '[') {
            if (word.size() < 3 || word.back() != ']') line.Fail("no group: " + word);
            ReadWords(line, word.substr(1, word.size() - 2), start, end, events);
        } else if (word != "-") {
            // A rest is an event without text, so a hold after it lengthens the rest.
            events.push_back({start, end, word == "." ? "" : word});
        } else if (!events.empty()) {
            events.back().end = end;
        } else {
            line.Fail("nothing to hold at the start of a bar");
        }
        start = end;
    }
}

void Pattern::Add(const RecipeLine& from) {
    // Only the address is kept, so the line must outlive the pattern.
    line = &from;
    if (const std::vector<float> grow = from.Numbers("grow"); grow.size() == 2) {
        growFrom = grow[0];
        growTo = grow[1];
    }
    std::string text;
    for (size_t i = 1; i < from.Count(); ++i) text += from.Word(i) + ' ';
    for (const std::string& bar : Split(text, '|')) {
        // A bar sign at the start or end of the line makes no empty bar.
        if (bar.find_first_not_of(' ') == std::string::npos) continue;
        ReadWords(from, bar, 0, 1, bars.emplace_back());
    }
    if (bars.empty()) from.Fail("no bar to play");
}
