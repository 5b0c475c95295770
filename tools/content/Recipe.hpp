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

using Colors = std::map<std::string, std::string, std::less<>>;   // role or name -> RRGGBB

// A drawing of our own: layers from below.
struct Part {
    RecipeLine head;
    std::vector<RecipeLine> layers;
};

struct SpriteRecipe {
    std::vector<std::string> names;
    RecipeLine line;
    size_t source = 1;   // the word of the line that names the part or drawing
};

// An atlas, or a single picture when `single` is set.
struct SheetRecipe {
    std::string path;
    float scale = 2;   // pixels per unit
    bool single = false;
    std::vector<SpriteRecipe> sprites;
};

struct CopyRecipe {
    std::string to, from;   // `from` is below node_modules, or beside the recipes
};

// Everything in assets/art/*.art; README.md there describes the lines.
struct Recipes {
    std::map<std::string, Part, std::less<>> parts;
    std::map<std::string, Colors, std::less<>> colors;
    std::vector<SheetRecipe> sheets;
    std::vector<CopyRecipe> copies;

    void Read(const std::string& path);
    // All text that decides how a sprite looks.
    std::string Describe(const SpriteRecipe& sprite) const;

private:
    void DescribePart(const RecipeLine& user, size_t source, std::string& out, int depth) const;
};
