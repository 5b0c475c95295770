#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"

// A part of the match with its own pace.
struct MatchRoundData {
    float roundTime = 0;   // seconds into the match
    float manaPerSecond = 1;
    float abilityCooldownRate = 1;
};

struct ArenaTierOverrideValues {
    int arenaTier = 0;
    float manaRegenModifier = 1;
    float startingMana = 0;
};

struct DamageRatioDef {
    int id = 0;                                          // of the damage type
    std::vector<float> ratios = std::vector<float>(8);   // by armour

    eDamageTypes DamageType() const { return eDamageTypes(id); }
    float GetRatio(eArmorTypes armor) const;
};

// The rules of a match. The server holds to them, and the game shows what follows from them.
class BattleDefsFile : public KivJSONDefinitionFile<BattleDefsFile> {
public:
    int heroLives = 3;
    std::vector<MatchRoundData> roundData;   // in the order of their times
    std::vector<MatchRoundData> overtimeRoundData;
    float startingMana = 5;
    float maxMana = 10;
    std::vector<ArenaTierOverrideValues> arenaOverrideValues;
    bool engineDeathVictory = false;
    bool shuffleCards = false;
    float introAnimationTime = 3;   // seconds, like all times here
    float tutorialTipTime = 10;
    float readyFightTime = 2;
    float endDelay = 10;
    float defenseConstant = 250;
    float ruvududoRespawn = 11;   // until a defeated hero is back
    float degroupingRatio = 1;
    float degroupingExponent = 2;
    float degroupingForce = 0.25f;
    float degroupingForceMinimum = 0.0005f;
    std::vector<int> experienceTiers;           // for each rank in the battle, from the one below
    std::vector<DamageRatioDef> damageRatios;   // in the order of eDamageTypes
    float matchLength = 180;
    float firstWarning = 60;   // before the end
    float finalWarning = 10;
    float overtimeLength = 30;
    float waitForReadyMessagesTime = 10;

    bool overrideLevels = false;
    int overrideCardLevel = 1;
    int overridePlayerLevel = 1;
    bool friendOverrideLevelsEnabled = false;
    int friendOverrideCardLevel = 1;
    int friendOverridePlayerLevel = 1;
    bool friendOverrideLevelsWithRarity = false;
    int friendOverrideLevelCommon = 9;
    int friendOverrideLevelRare = 7;
    int friendOverrideLevelEpic = 5;
    int friendOverrideLevelLegendary = 3;
    int friendOverrideLevelHero = 3;

    void OnEnabled() override;
    // Sums from the start of the battle.
    const std::vector<int>& ExperienceTiers() const { return experienceSums; }
    float DamageRatio(eDamageTypes damage, eArmorTypes armor) const;
    std::vector<std::string> ErrorCheck() const override;

private:
    std::vector<int> experienceSums;
};
