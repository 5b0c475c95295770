#pragma once
#include "content/KivDefinition.hpp"
#include "definitions/SharedEnums.hpp"

struct RewardInst;

class SeasonRewardDef : public KivDefinition {
public:
    eRewardType rewardType = eRewardType::None;
    int typeDefId = 0;   // what it gives; a rarity for random cards and wildcards
    int value = 0;       // how much of it

    Ptr<RewardInst> ToRewardInst() const;
    bool CanShowReveal() const;   // deserves a moment of its own when it is collected

    std::vector<std::string> ErrorCheck() const override;
};

// What a level of a season gives.
struct SeasonRewardSchemaDef {
    int id = 0;
    int seasonId = 0;
    int level = 0;
    int basicRewardDefId = 0;     // -1: none
    int premiumRewardDefId = 0;   // for players with a season pass

    Ptr<SeasonRewardDef> BasicReward() const;
    Ptr<SeasonRewardDef> PremiumReward() const;
};
