/*
 * Holds settings for computer players as plain data, without methods or checks of its own. A
 * DecisionAction pairs one action with a list of considerations, and a Consideration pairs one
 * fact about the match with a curve and the numbers that shape it. AIEaseCapabilities and
 * AIDecisionValues stand apart from these two. The .cpp file names the same members and
 * enumerators for the reflection, so the two files have to change together.
 */
#pragma once
#include <string>
#include <vector>

// How a computer player may judge things. Ours goes by AIEaseCapabilities alone; the others are part of the format.

struct AIEaseCapabilities {
    // Both bounds are whole trophies and start at 0. The record does not compare them, so their
    // order is up to the data.
    int minTrophies = 0;
    int maxTrophies = 0;
    float attributeModifier = 0;
    float engineHpOverride = 0;
    float minTimerDelay = 0;   // seconds
    float maxTimerDelay = 0;
};

struct AIDecisionValues {
    float vsCrowds = 0;
    float vsTanks = 0;
    float vsDPS = 0;
    float vsHero = 0;
    float vsEngine = 0;
    float allyUnitEffects = 0;
    float enemyUnitEffects = 0;
    float allySideEffects = 0;
    float enemySideEffects = 0;
    float spellRequiredUnitNumber = 0;
    bool spellRequiresTarget = false;
    bool spellBuffs = false;
    bool spellAOEHero = false;
    bool spellRequiresCluster = false;
};

// A new curve also needs its name in the KV_ENUM line of the .cpp file; the same holds for the two
// enums below.
enum class ConsiderationCurve { Linear, Quadratic, Sigmoid, Binary, BinaryNot };

enum class ActionType {
    AttackOtherRuvududo,
    TargetRuvududo,
    UseCard,
    UseAbility,
    MoveToTarget,
    TargetClosestUnit,
    IdleUnit,
    UseAbilityInstant,
    FindTacticalPosition,
    MoveToTacticalPosition,
    SetTacticalMind,
    TargetUnitWithinAutoRange,
    AvoidEnemies,
    UnSetTacticalMind,
    DekeOut,
    ChooseBestTarget
};

enum class DecisionContext {
    RuvududoHealth,
    OtherRuvududoHealth,
    RuvududoTargetSet,
    LastActionTime,
    CardEffectiveness,
    CardManaCost,
    DistanceToTarget,
    IsMoving,
    CardAffordPercent,
    CanMove,
    TargetInsideEngagement,
    CanUseAbility,
    OtherRuvududoAlive,
    ValidTarget,
    TargetsInFront,
    EnemiesInRadius,
    FriendliesInRadius,
    TargetHealthPercentage,
    AbilityActive,
    FlatValue,
    TargetEngagementRatio,
    LastCardPlayedTime,
    OtherRuvududoArenaDepth,
    OtherAbilityActive,
    IsTransmutated,
    IsAlive,
    CardIsSpawning,
    CardTimerExpired,
    LastAbilityTime,
    HasTacticalPosition,
    InTacticalPosition,
    LastFindTacTime,
    HasTacticalMind,
    TargetInsideAutoRange,
    CurrentTargetInsideAutoRange,
    TacticalPositionExists,
    TimeSinceLastTacCheck,
    CanSpawnCard,
    EngineIsAlive,
    IsAggressive,
    IsDefensive,
    StyleFactor,
    DeathRatio,
    PullBackTimerRunning,
    DelayedBeforeMoving,
    FinishedDeke,
    OtherUsingAbility,
    HasBetterTarget,
    HasFriendlies,
    TookDamage,
    MaxMana,
    IsTraining,
    IsSpellCard,
    SpellRequiresTarget,
    SpellBuffs,
    HasLowTrophies
};

// The enum members have explicit defaults because a plain enum member would otherwise start with
// an indeterminate value. A fresh record thus means RuvududoHealth on a Linear curve, with a range
// from 0 to 0.
struct Consideration {
    DecisionContext decisionContext = DecisionContext::RuvududoHealth;
    ConsiderationCurve curveType = ConsiderationCurve::Linear;
    bool inverse = false;
    float minValue = 0;
    float maxValue = 0;
    float bonus = 0;
    float curveFactor = 0;
};

// The considerations are held by value, so a copied action has its own list and can be changed
// without touching the first.
struct DecisionAction {
    ActionType actionType = ActionType::AttackOtherRuvududo;
    std::vector<Consideration> considerations;
    // The type sets neither the number nor the meaning of these, so a reader has to check the size
    // before it takes one by its index.
    std::vector<float> values;
    std::string niceName;
};
