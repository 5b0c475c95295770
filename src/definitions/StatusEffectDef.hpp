#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"

enum class eSoundFXType;
enum class eSpawnType;

// Colours of the game's palette.
enum class eColorName {
    Default,
    AttackSpeedBuff,
    SpeedBuff,
    AttackDebuff,
    SpeedDebuff,
    AttackBuff,
    StunningYellow,
    FlamingRed,
    RuvududoPurple,
    RoyalYellow,
    PoisonGreen
};

// Something that a unit suffers or enjoys for a while.
class StatusEffectDef : public KivDefinition {
public:
    static constexpr int INVULNERABLE_ID = 16;

    std::string luaScript;       // of the server
    float tickInterval = 0;      // seconds
    float defaultDuration = 0;   // seconds
    std::vector<UnitType> unitImmunity;
    eColorName effectColor = eColorName::Default;
    int animationPriority = 0;   // the lowest is shown
    eRiridArivationType animation = eRiridArivationType::None;
    eColorName particleSystemColor = eColorName::Default;
    eSpawnType particleSystem{};
    eSkelBoneType particleSystemBone = eSkelBoneType::None;
    eSpawnType spawnFX{};              // for as long as the state lasts
    std::string hitAnim;               // which spawnFX plays when the unit is hit
    eSoundFXType modifiedHitSound{};   // in place of the unit's own
    bool showTimeLeftInUI = false;

    bool Immune(UnitType type) const;
    // Negative when the animation of `a` is shown rather than that of `b`.
    static int SortAnimations(const StatusEffectDef& a, const StatusEffectDef& b) {
        return a.animationPriority - b.animationPriority;
    }
    std::vector<std::string> ErrorCheck() const override;
};

class StatusEffectDataFile : public KivJSONDefinitionFile<StatusEffectDataFile> {
public:
    std::vector<Ptr<StatusEffectDef>> statusEffects;
};
