#pragma once
#include "core/IntMap.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"

struct UnitLevelRarityProgression {
    int amount = 0;   // cards
    int cost = 0;     // soft currency
    int xp = 0;       // for the player
};

struct UnitLevelProgression {
    int level = 0;                                                     // that the card reaches
    std::vector<Ptr<UnitLevelRarityProgression>> rarityProgressions;   // from common to heroic

    Ptr<UnitLevelRarityProgression> GetProgressionForRarity(eRarityType rarity) const;
};

// What improving a card needs and gives.
class UnitProgressionsFile : public KivJSONDefinitionFile<UnitProgressionsFile> {
public:
    std::vector<Ptr<UnitLevelProgression>> levelProgressions;

    void OnEnabled() override;
    // The step from `level` to the next one. None for a rarity that there isn't, and for a card at its best.
    Ptr<UnitLevelRarityProgression> GetProgressionForLevelAndRarity(int level, eRarityType rarity,
                                                                    bool* maxed = nullptr) const;
    std::vector<std::string> ErrorCheck() const override;

private:
    IntMap<Ptr<UnitLevelProgression>> byLevel;
};
