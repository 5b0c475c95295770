#pragma once
#include "definitions/ChestDef.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"

// What the chests of the first matches hold.
struct TutorialChestRewards {
    int chestDefId = 0;
    std::vector<Ptr<RewardInst>> rewards;
};

struct ChestSequenceDef {
    int id = 0;
    int chestDefId = 0;
};

struct SpecialChestConditionDef {
    ePlayerStatType stat = ePlayerStatType::None;
    int value = 0;
};

class SpecialChestSequenceDef : public KivDefinition {
public:
    int chestDefId = 0;
    std::vector<SpecialChestConditionDef> conditions;

    std::vector<std::string> ErrorCheck() const override;
};

class ChestDataFile : public KivJSONDefinitionFile<ChestDataFile> {
public:
    float hardCurrencySpeedUpCost = 0;   // per second of a chest's openTime
    float gemCostPerCrown = 0;           // per crown that a chest still lacks
    std::vector<Ptr<ChestDef>> chestDefs;
    std::vector<TutorialChestRewards> tutorialChestDefs;   // as many as there are training matches
    std::vector<ChestSequenceDef> chestSequence;
    std::vector<Ptr<SpecialChestSequenceDef>> specialChests;

    // What is always in that chest; empty for one whose contents are rolled.
    const std::vector<Ptr<RewardInst>>& FixedRewards(const ChestDef& chest) const;
    void PromiseFixedRewards();   // needs the cards

    std::vector<std::string> ErrorCheck() const override;
};
