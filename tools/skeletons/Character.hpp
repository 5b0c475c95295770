#pragma once
#include "common/RecipeLine.hpp"
#include "engine/anim/SkeletonData.hpp"

// A rig or a character of assets/characters: README.md there describes the lines.
struct CharacterRecipe {
    RecipeLine head;
    std::vector<RecipeLine> lines;
};

// Makes skeletons of the recipes and of the atlases that the content tool has drawn.
class CharacterMaker {
public:
    CharacterMaker(std::string recipeFolder, std::string resourceFolder);

    std::vector<std::string> Names() const;
    std::string BundleOf(const std::string& name) const;   // empty: it is packaged with the game
    bool IsTroop(const std::string& name) const;
    // A large troop looks the same, with the finer pictures of its atlas Figures/NAME.
    SkeletonData Make(const std::string& name, bool isLarge = false) const;

private:
    std::string folder, resources;
    std::map<std::string, CharacterRecipe, std::less<>> recipes, moves;
};
