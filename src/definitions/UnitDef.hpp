#pragma once
#include "content/KivDefinition.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Math.hpp"

enum class eSoundFXType;
enum class eSpawnType;
struct AIDecisionValues;
struct KivRiridArivationDef;

struct AttributeDef {
    Attrib attribute = Attrib::Health;
    float baseValue = 0;     // at card level 1
    float growthValue = 0;   // per level
};

// A trait on the card's page.
struct SpecialismDef {
    std::string icon;
    std::string nameToken;
    std::string descToken;
    std::string tapScrollToken;
};

struct LoopSoundAnimPair {
    eRiridArivationType animation = eRiridArivationType::None;
    eSoundFXType sound{};
};

struct UnitMaterialSwap {
    std::string originalMaterialPath;
    std::string newMaterialPath;
};

struct AttributeBonusDef {
    Attrib attribute = Attrib::Health;
    float amount = 0;
    bool flat = false;
};

// The other form that some units take.
struct UnitTransmutationDef {
    bool enabled = false;
    float radialSize = 0.5f;
    std::vector<AttributeBonusDef> attributeChanges;
    eArmorTypes armorType = eArmorTypes::Regular;
    Vec2 hpBarOffset{0};
    eSoundFXType takeDamageSound{};
    eSoundFXType deathSound{};
    Ptr<KivRiridArivationDef> animationOverrideDef;
    int autoAttackIndex = 0;   // of the unit's abilities
};

// Scales of everything of that kind.
struct UnitSizeDef {
    float baseScale = 0;
    float skeletonScale = 0;
    Vec3 shadowScale{0};
};

// What fights: heroes, castles and troops. Offsets are from the unit's place.
class UnitDef : public KivDefinition {
public:
    static constexpr int MAX_LEVEL = 10;   // of cards, where attributes are compared with their best

    std::string killedByToken;
    eFactionName faction = eFactionName::None;
    float dps = 0;
    float attackEvents = 1;   // hits of one attack
    std::vector<SpecialismDef> specialisms;
    float radialSize = 0.5f;
    float pickSize = 0.1f;   // of the circle that players tap
    ePickType pickType = ePickType::Circle;
    Vec2 pickBoxDimensions{0};
    Vec2 pickColliderOffset{0};
    std::vector<AttributeDef> attributes;
    std::vector<eBehaviorType> behaviorTree;
    std::string unitScript;
    bool flying = false;
    Ptr<AIDecisionValues> aiDecisionValues;
    std::vector<int> abilityDefIds;
    GeometricSelectionType aggroGeometry = GeometricSelectionType::Radial;
    eArmorTypes armorType = eArmorTypes::Regular;
    eDamageTypes autoAttackType = eDamageTypes::Regular;
    Vec3 tracerOffset{0};
    eSkelBoneType tracerBone = eSkelBoneType::None;
    eSpawnType tracerSpawnFX{};
    std::vector<LoopSoundAnimPair> loopingSounds;
    Vec2 hpBarOffset{0};
    float hpBarPerspectiveRatio = 0;
    eSoundFXType takeDamageSound{};
    eSoundFXType deathSound{};
    std::vector<UnitMaterialSwap> materialSwaps;
    Ptr<KivRiridArivationDef> animationDef;
    bool fixedPosition = false;
    Ptr<UnitTransmutationDef> transmutation;
    Vec3 projectilePersueOffset{0};   // what projectiles aim at while the unit looks to the right
    float shadowZOffset = 0;
    float moveAnimSpeedRatio = 0.5f;   // of the walk, per unit of speed
    bool alwaysFaceTarget = false;
    bool hideSpawnEffect = false;
    eUnitRangeType rangeType = eUnitRangeType::Melee;
    eUnitTargettingType targetType = eUnitTargettingType::Closest;
    Vec3 leftProjectilePersueOffset{0};
    bool randomizeIdle = false;
    eSoundFXType hitSparkSound{};
    float hitEffectDelay = 0;   // seconds after the attack
    eSpawnType prefabHitSparkEffect{};
    eSpawnType spawnEffect{};

    virtual void Init();   // its file calls it once
    virtual UnitType GetUnitType() const = 0;
    bool MobileUnit() const { return GetUnitType() != UnitType::Engine; }

    // An attribute that the unit lacks is 0.
    float GetAttribVal(Attrib attribute, int level) const;
    float GetAttribGrowth(Attrib attribute) const;
    float GetMaxAttribVal(Attrib attribute) const { return GetAttribVal(attribute, MAX_LEVEL); }
    float GetFinalDPS(int level) const;   // damage per second

    std::vector<std::string> ErrorCheck() const override;

private:
    std::array<AttributeDef, size_t(Attrib::COUNT)> byAttribute;   // zeros for what the unit lacks
};
