#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Math.hpp"

enum class eSoundFXType;
enum class eSpawnType;
struct AIDecisionValues;

// A number of a spell, with its row on the card's page.
struct SpellValueDef {
    std::string nameToken;
    std::string descToken;   // shown when the row is tapped
    std::string desc;        // the name by which the server finds it
    float baseValue = 0;     // at card level 1
    float growthValue = 0;   // per level
    eStatValueDisplayType displayType = eStatValueDisplayType::None;
    bool showInfo = false;
    std::string iconName;
    int sortOrder = 0;

    float ValueAt(int level) const { return baseValue + float(level - 1) * growthValue; }
};

class SpellDef : public KivDefinition {
public:
    bool requiresHero = false;   // only while the player's hero is alive
    bool requiresEnemyHero = false;
    bool availabilityBasedOnPrevCard = false;   // repeats the card before
    bool targetable = false;                    // the player aims it
    Vec2 minTargetBounds{0};                    // where, in parts of the field's half size
    Vec2 maxTargetBounds{0};
    eDamageTypes damageType = eDamageTypes::Regular;
    bool showDamageType = false;
    std::string killedByToken;
    std::vector<SpellValueDef> values;
    std::string script;   // of the server
    eSpawnType spawnPrefabEffect{};
    eSoundFXType targettableClickSFX{};
    eSoundFXType castSFX{};
    Ptr<AIDecisionValues> aiDecisionValues;

    std::vector<std::string> ErrorCheck() const override;
};

class SpellDataFile : public KivJSONDefinitionFile<SpellDataFile> {
public:
    std::vector<Ptr<SpellDef>> spells;
};
