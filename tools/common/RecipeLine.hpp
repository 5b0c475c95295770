#pragma once
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// One line of a recipe: words without '=' by their number, the others by their name.
struct RecipeLine {
    std::string text, place;   // place: file and line number, for messages

    RecipeLine(std::string text, std::string place);
    size_t Count() const { return words.size(); }
    size_t NamedCount() const { return named.size(); }
    const std::string& Word(size_t index) const;
    float Number(size_t index) const;
    bool Has(std::string_view name) const { return named.contains(name); }
    std::string Text(std::string_view name, std::string_view otherwise = "") const;
    float Number(std::string_view name, float otherwise) const;
    std::vector<float> Numbers(std::string_view name) const;   // "12,30"; "4-7" counts up
    [[noreturn]] void Fail(const std::string& why) const { throw std::runtime_error(place + ": " + why); }

private:
    float ToNumber(std::string_view word) const;

    std::vector<std::string> words;
    std::map<std::string, std::string, std::less<>> named;
};

std::vector<std::string> Split(const std::string& text, char at);

// The lines of a recipe file, without comments and empty ones.
std::vector<RecipeLine> ReadRecipe(const std::string& path);
