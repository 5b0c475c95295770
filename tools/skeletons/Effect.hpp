#pragma once
#include "Character.hpp"
#include "SpriteSheet.hpp"

// Makes the effects of assets/effects, whose README.md describes the lines: for each a template, and a skeleton for
// what lies behind the units and for what is before them.
class EffectMaker {
public:
    EffectMaker(const std::string& recipeFolder, const std::string& resourceFolder);

    std::map<std::string, std::string> Files() const;   // of the bundle, by name

private:
    struct Piece;
    struct Placing {
        float from = 0, zoom = 1;
        Vec2 at{0};
    };
    void Collect(const std::vector<RecipeLine>& lines, const Placing& placing,
                 std::vector<Piece>& pieces) const;
    void AddFiles(const CharacterRecipe& effect, bool isBlue,
                  std::map<std::string, std::string>& files) const;
    Region RegionOf(const RecipeLine& line, const std::string& picture, bool isBlue) const;

    const std::string readyMade;   // folder of templates that are written by hand
    std::vector<CharacterRecipe> effects;
    std::vector<RecipeLine> likes;   // further names of an effect
    std::map<std::string, CharacterRecipe, std::less<>> groups;
    std::vector<SpriteSheet> sheets;
};
