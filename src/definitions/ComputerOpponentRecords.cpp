/*
 * Describes the computer player's enums and plain records to the reflection of
 * engine/core/Record.hpp, by naming the enumerators and members that the header declares. There is
 * no logic here: such descriptions let other code walk the fields of a type and read it from JSON,
 * as the loading of the definitions does. The enums stand before the records that have members of
 * them, and Consideration stands before DecisionAction, which holds a list of it.
 */
#include "definitions/ComputerOpponentRecords.hpp"
#include "engine/core/Record.hpp"

// These names repeat the enum of the header in the same order, so whoever adds, renames or removes
// an enumerator has to change both lists. The same goes for the members in the KV_RECORD lines
// below.
KV_ENUM(ConsiderationCurve, Linear, Quadratic, Sigmoid, Binary, BinaryNot)
KV_ENUM(ActionType, AttackOtherRuvududo, TargetRuvududo, UseCard, UseAbility, MoveToTarget, TargetClosestUnit,
        IdleUnit, UseAbilityInstant, FindTacticalPosition, MoveToTacticalPosition, SetTacticalMind,
        TargetUnitWithinAutoRange, AvoidEnemies, UnSetTacticalMind, DekeOut, ChooseBestTarget)
KV_ENUM(DecisionContext, RuvududoHealth, OtherRuvududoHealth, RuvududoTargetSet, LastActionTime,
        CardEffectiveness, CardManaCost, DistanceToTarget, IsMoving, CardAffordPercent, CanMove,
        TargetInsideEngagement, CanUseAbility, OtherRuvududoAlive, ValidTarget, TargetsInFront,
        EnemiesInRadius, FriendliesInRadius, TargetHealthPercentage, AbilityActive, FlatValue,
        TargetEngagementRatio, LastCardPlayedTime, OtherRuvududoArenaDepth, OtherAbilityActive,
        IsTransmutated, IsAlive, CardIsSpawning, CardTimerExpired, LastAbilityTime, HasTacticalPosition,
        InTacticalPosition, LastFindTacTime, HasTacticalMind, TargetInsideAutoRange,
        CurrentTargetInsideAutoRange, TacticalPositionExists, TimeSinceLastTacCheck, CanSpawnCard,
        EngineIsAlive, IsAggressive, IsDefensive, StyleFactor, DeathRatio, PullBackTimerRunning,
        DelayedBeforeMoving, FinishedDeke, OtherUsingAbility, HasBetterTarget, HasFriendlies, TookDamage,
        MaxMana, IsTraining, IsSpellCard, SpellRequiresTarget, SpellBuffs, HasLowTrophies)
KV_RECORD(AIEaseCapabilities, void, minTrophies, maxTrophies, attributeModifier, engineHpOverride,
          minTimerDelay, maxTimerDelay)
KV_RECORD(AIDecisionValues, void, vsCrowds, vsTanks, vsDPS, vsHero, vsEngine, allyUnitEffects,
          enemyUnitEffects, allySideEffects, enemySideEffects, spellRequiredUnitNumber, spellRequiresTarget,
          spellBuffs, spellAOEHero, spellRequiresCluster)
KV_RECORD(Consideration, void, decisionContext, curveType, inverse, minValue, maxValue, bonus, curveFactor)
KV_RECORD(DecisionAction, void, actionType, considerations, values, niceName)
