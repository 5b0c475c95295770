/*
 * Tells which units a status effect leaves alone, by searching its immunity list, and checks an
 * effect's id and that list for values that cannot work.
 */
#include "definitions/StatusEffectDef.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eColorName, Default, AttackSpeedBuff, SpeedBuff, AttackDebuff, SpeedDebuff, AttackBuff,
        StunningYellow, FlamingRed, RuvududoPurple, RoyalYellow, PoisonGreen)
KV_RECORD(StatusEffectDef, KivDefinition, luaScript, tickInterval, defaultDuration, unitImmunity, effectColor,
          animationPriority, animation, particleSystemColor, particleSystem, particleSystemBone, spawnFX,
          hitAnim, modifiedHitSound, showTimeLeftInUI)
KV_RECORD(StatusEffectDataFile, void, statusEffects)

bool StatusEffectDef::Immune(UnitType type) const { return Contains(unitImmunity, type); }

std::vector<std::string> StatusEffectDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(CheckMatchId(id));
    // MyType and NotDefined are no kinds of unit, so either one in the list is a mistake; an empty
    // list passes and means that no unit is immune.
    problems.Unless(!Immune(UnitType::MyType) && !Immune(UnitType::NotDefined), "unitImmunity names no unit");
    return problems.found;
}
