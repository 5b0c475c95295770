/*
 * Splits the lines of a recipe file into plain words and named values, and turns these into text
 * or numbers when asked. ReadRecipe makes one RecipeLine for a line that holds at least one plain
 * word and gives it its file name and line number. The number readers go through ToNumber, and bad
 * input ends in Fail, whose message begins with that place.
 */
#include "RecipeLine.hpp"
#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>

RecipeLine::RecipeLine(std::string line, std::string where) : text(std::move(line)), place(std::move(where)) {
    std::istringstream in(text);
    for (std::string word; in >> word;) {
        // Only the first '=' divides: a=b=c is a with the value b=c. A word that begins with '='
        // stays a plain word, and of two equal names the later one wins.
        const size_t equals = word.find('=');
        if (equals == std::string::npos || equals == 0)
            words.push_back(word);
        else
            named[word.substr(0, equals)] = word.substr(equals + 1);
    }
}

const std::string& RecipeLine::Word(size_t index) const {
    if (index >= words.size()) Fail("something is missing at the end of: " + text);
    return words[index];
}

float RecipeLine::ToNumber(std::string_view word) const {
    float value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size()) Fail("not a number: " + std::string(word));
    return value;
}

float RecipeLine::Number(size_t index) const { return ToNumber(Word(index)); }

std::string RecipeLine::Text(std::string_view name, std::string_view otherwise) const {
    const auto found = named.find(name);
    return found == named.end() ? std::string(otherwise) : found->second;
}

float RecipeLine::Number(std::string_view name, float otherwise) const {
    const auto found = named.find(name);
    return found == named.end() ? otherwise : ToNumber(found->second);
}

std::vector<float> RecipeLine::Numbers(std::string_view name) const {
    std::vector<float> numbers;
    for (const std::string& item : Split(Text(name), ',')) {
        // The search starts at 1, so that a leading minus stays a sign: -3--1 is split at index 2
        // and gives -3, -2, -1.
        const size_t dash = item.find('-', 1);
        numbers.push_back(ToNumber(std::string_view(item).substr(0, dash)));
        if (dash == std::string::npos) continue;
        for (const float last = ToNumber(std::string_view(item).substr(dash + 1)); numbers.back() < last;)
            numbers.push_back(numbers.back() + 1);
    }
    return numbers;
}

std::vector<std::string> Split(const std::string& text, char at) {
    std::vector<std::string> parts;
    std::istringstream in(text);
    for (std::string part; std::getline(in, part, at);) parts.push_back(part);
    return parts;
}

std::vector<RecipeLine> ReadRecipe(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("cannot read " + path);
    const std::string name = path.substr(path.rfind('/') + 1);
    std::vector<RecipeLine> lines;
    int number = 0;
    for (std::string text; std::getline(file, text);) {
        ++number;
        if (text.starts_with("#")) continue;
        // erase throws beyond the end, hence the minimum. A '#' without a space before it stays
        // part of its word.
        text.erase(std::min(text.find(" #"), text.size()));
        RecipeLine line(text, name + ":" + std::to_string(number));
        // Count leaves named values out, so a line of these alone is dropped too.
        if (line.Count()) lines.push_back(std::move(line));
    }
    return lines;
}
