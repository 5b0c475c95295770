#pragma once
#include "../common/RecipeLine.hpp"
#include <map>
#include <string>
#include <vector>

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
    void AddCharacter(const RecipeLine& line);
    void AddRim(const std::string& name, const RecipeLine& sprite);
    void DescribePart(const RecipeLine& user, size_t source, std::string& out, int depth) const;
};
