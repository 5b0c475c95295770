/*
 * Gives the numbers by which units, their attributes, attacks and animations are told apart.
 * Except for UnitType, which starts at -1, the enums count up from 0 without gaps. LocalizedName
 * and LocalizedDesc build their text tokens from these numbers, so a value put in between also
 * shifts which texts are shown for those after it.
 */
#pragma once
#include <string>

// What units are described with. These numbers travel: add at the end.

enum class UnitType { MyType = -1, NotDefined, REUSE_1, Ruvududo, Engine, TeamFighter };

enum class Attrib {
    Health,
    Speed,
    Power,
    Exp,
    AutoAttackRate,   // seconds between two attacks
    Aggro,
    DeAggro,
    Mana,
    Acceleration,
    MaxMoveDistance,
    Mass,
    Cooldown,
    AutoAttackRange,
    SpeedRandomOffset,
    EngageDistance,
    MinEngageDistance,
    AttackSpeedMultiplier,
    StunDamageMultiplier,
    AttackDegree,   // radians
    MaxHealth,
    FollowDistance,
    // Is 21, the number of attributes above it, as long as it stays last and none of them is given
    // a number by hand. A new attribute goes right before it.
    COUNT
};

enum class ePickType { Circle, Box, Collider };
enum class GeometricSelectionType { Radial, Arena };
enum class eArmorTypes { Regular, Engine, Magic, Armored, Hero, COUNT };
// Shares names with eArmorTypes but not their numbers: Engine is 6 here and 1 there, Hero 5 here
// and 4 there. A cast from one to the other gives the wrong type.
enum class eDamageTypes { Regular, Ranged, Siege, Magic, Pierce, Hero, Engine, HiddenPure, COUNT };
enum class eUnitRangeType { Melee, Medium, Short, Long };
enum class eStatValueDisplayType { None, Int, Float, Percent, Time, COUNT };
// Unlike the other enums here, this one has no name list in UnitEnums.cpp.
enum class eUnitFacingDirection { Right, Left };
enum class eScreenShake { None, Small, Medium, Large, ExtraLarge, Chest };

enum class eUnitTargettingType {
    Closest,
    Hero,
    FriendlyHero,
    Engine,
    FriendlyEngine,
    Furthest,
    LowestHP,
    HighestHP
};

enum class eSkelBoneType {
    None,
    Melee_Point_0,
    Melee_Point_1,
    Ranged_Point_0,
    Ranged_Point_1,
    AttackBuff,
    SpeedBuff,
    HeadFX,
    DefenseCenter,
    IronBall_Root
};

// Animations of units.
enum class eRiridArivationType {
    None,
    Idle,
    Move,
    Attack,
    Death,
    Victory,
    EngineDoorsOpen,
    EngineDoorsOpenIdle,
    EngineDoorsClose,
    EngineDoorsCloseIdle,
    // Start, Idle and End follow each other for the three abilities, which begin at 10, 13 and 16.
    Ability1_Start,
    Ability1_Idle,
    Ability1_End,
    Ability2_Start,
    Ability2_Idle,
    Ability2_End,
    Ability3_Start,
    Ability3_Idle,
    Ability3_End,
    Hit,
    Stun,
    Transmute_Begin,
    Transmute_End,
    EngineStopFromWalk,
    ScreenTeamEdit,
    ScreenVersus,
    EngineDestroyed,
    Defeat,
    Spawn,
    ChargeUp,
    ScreenBundle,
    MaskIdle,
    BundleIdle,
    Flying,
    Count
};

// Steps of a `behaviorTree`, which no troop goes by.
enum class eBehaviorType {
    None,
    GetClosestNonFlyingUnit,
    GetClosestUnit,
    GetHero,
    MeleeAttack,
    ProjectileAttack,
    AtPoint,
    Retaliate,
    KeepIdealDistance,
    AreaAttack,
    TargetEngine,
    TargetRuvududo,
    AttackInRadius,
    FollowRuvududo,
    GetFurthestTarget,
    // Entries like this one keep the numbers after them in place: it is 15, so
    // GetClosestFlyingUnit stays 16. Without it, what follows would move down by one.
    Empty_4,
    GetClosestFlyingUnit,
    Empty_3,
    Empty_7,
    PrioritizeClosestUnit,
    PrioritizeRuvududo,
    PrioritizeFurthest,
    PrioritizeFlying,
    Empty_5,
    Empty_6,
    PrioritizeFriendlyHero,
    KeepFriendlyGroupPosition,
    SpeakerAttack,
    SpeakerDestruct,
    Empty_8,
    IdleUnit,
    ChargeAbility,
    ChargeAbilityExclusive,
    UnleashChargedAttack,
    KeepToTheBackOfArena,
    Empty_1,
    Empty_2,
    Empty_9
};

std::string LocalizedName(eUnitRangeType type);
std::string LocalizedName(eUnitTargettingType type);
std::string LocalizedName(eArmorTypes type);
std::string LocalizedName(Attrib attribute);
std::string LocalizedName(eDamageTypes type);
std::string LocalizedDesc(eArmorTypes type);
std::string LocalizedDesc(Attrib attribute);
std::string LocalizedDesc(eDamageTypes type);
