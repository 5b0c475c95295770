/*
 * Gives units their attribute values by level and checks what all kinds of units must have. The
 * definition lists attributes in free order; Init copies them into a table indexed by attribute,
 * and the getters read only that table. Init must therefore run before them, while ErrorCheck
 * works on the list itself.
 */
#include "definitions/UnitDef.hpp"
#include "core/Attributes.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(AttributeDef, void, attribute, baseValue, growthValue)
KV_RECORD(SpecialismDef, void, icon, nameToken, descToken, tapScrollToken)
KV_RECORD(LoopSoundAnimPair, void, animation, sound)
KV_RECORD(UnitMaterialSwap, void, originalMaterialPath, newMaterialPath)
KV_MEMBERS(UnitMaterialSwap, Marked("originalMaterialPath", RESOURCE_PATH),
           Marked("newMaterialPath", RESOURCE_PATH))
KV_RECORD(AttributeBonusDef, void, attribute, amount, flat)
KV_RECORD(UnitTransmutationDef, void, enabled, radialSize, attributeChanges, armorType, hpBarOffset,
          takeDamageSound, deathSound, animationOverrideDef, autoAttackIndex)
KV_RECORD(UnitSizeDef, void, baseScale, skeletonScale, shadowScale)
KV_RECORD(UnitDef, KivDefinition, killedByToken, faction, dps, attackEvents, specialisms, radialSize,
          pickSize, pickType, pickBoxDimensions, pickColliderOffset, attributes, behaviorTree, unitScript,
          flying, aiDecisionValues, abilityDefIds, aggroGeometry, armorType, autoAttackType, tracerOffset,
          tracerBone, tracerSpawnFX, loopingSounds, hpBarOffset, hpBarPerspectiveRatio, takeDamageSound,
          deathSound, materialSwaps, animationDef, fixedPosition, transmutation, projectilePersueOffset,
          shadowZOffset, moveAnimSpeedRatio, alwaysFaceTarget, hideSpawnEffect, rangeType, targetType,
          leftProjectilePersueOffset, randomizeIdle, hitSparkSound, hitEffectDelay, prefabHitSparkEffect,
          spawnEffect)

void UnitDef::Init() {
    // Walks backwards so that the earliest entry is written last and wins: with Health listed as
    // 100 and then 200, the table ends up with 100.
    for (auto def = attributes.rbegin(); def != attributes.rend();
         ++def)   // the first of an attribute counts
        byAttribute.at(size_t(def->attribute)) = *def;
}

float UnitDef::GetAttribVal(Attrib attribute, int level) const {
    const AttributeDef& def = byAttribute.at(size_t(attribute));
    // Level 1 gives the base value, hence the minus one: base 100 and growth 10 make 140 at level
    // 5.
    return def.baseValue + float(level - 1) * def.growthValue;
}

float UnitDef::GetAttribGrowth(Attrib attribute) const {
    return byAttribute.at(size_t(attribute)).growthValue;
}

float UnitDef::GetFinalDPS(int level) const {
    // AutoAttackRate is the time between attacks, so its inverse is attacks per second. A rate of
    // 2, power of 50 and 3 attackEvents give 0.5 * 50 * 3 = 75. The dps field plays no part.
    return 1 / GetAttribVal(Attrib::AutoAttackRate, level) * GetAttribVal(Attrib::Power, level) *
           attackEvents;
}

std::vector<std::string> UnitDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(CheckMatchId(id));
    // Compares by enum order: whatever comes after Engine in eUnitTargettingType is refused.
    problems.Unless(targetType <= eUnitTargettingType::Engine, "nobody seeks {0}", targetType);
    problems.Unless(!abilityDefIds.empty(), "it has no abilities");
    for (const int ability : abilityDefIds) problems.UnlessThere<AbilityDef>(ability, "abilityDefIds");
    problems.Unless(bool(animationDef), "it has no animationDef");
    problems.Unless(!killedByToken.empty(), "it has no killedByToken, by which the results name it");
    // A missing or disabled other form needs no animations. The null test has to come before the
    // two that read the form.
    problems.Unless(!transmutation || !transmutation->enabled || transmutation->animationOverrideDef,
                    "its other form has no animationOverrideDef");

    // Counts in the list because the table cannot tell: there a missing attribute is just 0 and a
    // duplicate has vanished. Both 0 and 2 entries are reported.
    const auto requireOnce = [&](Attrib attribute) {
        const auto times = std::count_if(attributes.begin(), attributes.end(),
                                         [&](const AttributeDef& a) { return a.attribute == attribute; });
        problems.Unless(times == 1, "it has {0} {1} times, not once", attribute, times);
    };
    for (const Attrib a : {Attrib::Health, Attrib::Power, Attrib::Aggro, Attrib::DeAggro}) requireOnce(a);
    // Engines stay in place, so they may lack speed and acceleration.
    if (MobileUnit())
        for (const Attrib a : {Attrib::Speed, Attrib::Acceleration}) requireOnce(a);
    for (const AttributeDef& a : attributes)
        problems.Unless(a.attribute != Attrib::AttackSpeedMultiplier || a.baseValue != 0, "{0} is 0",
                        a.attribute);
    return problems.found;
}
