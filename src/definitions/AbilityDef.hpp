#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"

// Where a number belongs. Scripts go by its `niceName` instead.
enum class eGrowthAbilityMap { None, Radius1, Radius2, Angle1, Angle2 };
enum class eAbilityVariableMap {
    This,
    Value0,
    Value1,
    Value2,
    Value3,
    Value4,
    DamageType,
    IntValue0,
    IntValue1,
    IntValue2,
    IntValue3,
    IntValue4,
    AOEID
};

struct GrowthValueDef {
    std::string niceName;
    float value = 0;    // at level 1
    float growth = 0;   // per level
    eGrowthAbilityMap mapToValue = eGrowthAbilityMap::None;
};

// What a unit can do: its attacks, and the abilities that heroes have as buttons.
class AbilityDef : public KivDefinition {
public:
    std::string luaScript;   // of the server
    bool vibrateController = false;
    float vibrationIntensity = 0;
    float vibrationDuration = 0;   // seconds
    float cost = 0;
    float coolDown = 0;   // seconds
    int AOEDefId = -1;
    bool suppressAutoAttack = false;
    bool requireTargets = false;
    bool isAutoAttack = false;
    bool isUltimate = false;
    eRiridArivationType useAnimation = eRiridArivationType::Attack;
    eDamageTypes damageType = eDamageTypes::Regular;
    bool leavesTracer = false;
    eAbilityVariableMap chargeValue = eAbilityVariableMap::This;
    std::string uiAbilityIcon;
    std::string uiAbilityIconDisabled;
    bool activatedFromUi = false;
    int uiSortOrder = 0;
    std::vector<GrowthValueDef> growthValues;

    std::string Name() const;
    std::string Desc() const;
    std::string CoolDownString() const;

    std::vector<std::string> ErrorCheck() const override;
};

class AbilityDataFile : public KivJSONDefinitionFile<AbilityDataFile> {
public:
    std::vector<Ptr<AbilityDef>> abilities;
};
