#pragma once
#include "content/KivDefinition.hpp"
#include <cmath>

// What players buy to get the better rewards of a season. Ids of -1 name nothing.
class SeasonPassDef : public KivDefinition {
public:
    std::string identifier;   // product of the device's store; empty: bought with hard currency
    int seasonId = 0;
    int sortOrder = 0;
    int gemCost = 0;   // hard currency
    std::string logUSDAmount;
    int savingsValue = 0;
    float spMultiplier = 0;   // 0.25 is a quarter more season points
    int gems = 0;
    int gold = 0;
    int cardDefId = 0;
    int cardAmount = 0;
    int chestDefId = 0;
    int profileIconId = 0;
    int skinDefId = 0;

    int BonusPercent() const { return int(spMultiplier * 100); }
    // What buying it adds at once.
    int PointsAddedTo(int earned) const { return int(std::ceil(float(earned) * spMultiplier)); }

    std::vector<std::string> ErrorCheck() const override;
};
