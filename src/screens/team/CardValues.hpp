#pragma once
#include "definitions/UnitEnums.hpp"
#include "screens/cards/CmpUnitAttributeDisplay.hpp"

class CardDef;

struct StatIncreaseContent {
    std::string statIcon, statName;
    float currentAmount = 0, finalValue = 0;
    eStatValueDisplayType displayType = eStatValueDisplayType::None;
    bool positive = true;
};

// What a card is at a level, as the player reads it.
struct CardValues {
    std::vector<CmpUnitAttributeDisplay::Content> rows;   // in their order
    std::vector<StatIncreaseContent> increases;           // by the next level

    static CardValues Of(const CardDef& card, int level, bool withGains);
};

std::string FormatDisplayValue(eStatValueDisplayType type, float value);
