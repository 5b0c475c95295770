#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitDef.hpp"

// A further number on a troop's page.
struct UnitValueDef {
    std::string nameToken;
    std::string descToken;
    int sort = 0;            // negative: not shown
    float baseValue = 0;     // at card level 1
    float growthValue = 0;   // per level
    eStatValueDisplayType displayType = eStatValueDisplayType::None;
    std::string iconName;

    float ValueAt(int level) const { return baseValue + float(level - 1) * growthValue; }
};

// A troop, which fights on its own.
class TeamFighterDef : public UnitDef {
public:
    std::vector<UnitValueDef> displayValueDefs;
    int sortHP = 0;   // order of the rows on its page
    int sortDefenseType = 0;
    int sortMoveSpeed = 0;
    int sortPower = 0;
    int sortDPS = 0;
    int sortHitSpeed = 0;
    int sortRange = 0;
    int sortTargetType = 0;
    int sortAttackType = 0;

    UnitType GetUnitType() const override { return UnitType::TeamFighter; }
    int GetSortOrderForAttribute(Attrib attribute) const;

    // Of a card, with which several may come.
    int Count(int level) const;
    float CardDPS(int level) const;   // 0 when its page lists none, for it hits only once
    float CardHealth(int level) const;
};

class TeamFighterDataFile : public KivJSONDefinitionFile<TeamFighterDataFile> {
public:
    int minTeamFighters = 6;
    int maxTeamFighters = 6;
    UnitSizeDef sizeDef{0.65f, 0.16f, {0.2245614f, 0.1471715f, 0.05957776f}};
    std::vector<Ptr<TeamFighterDef>> teamFighters;

    void OnEnabled() override;
};
