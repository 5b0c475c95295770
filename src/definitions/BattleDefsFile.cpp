/*
 * Reads the rules of a match as records and answers questions about damage and experience from
 * them. OnEnabled turns the experience of the single ranks into running sums, which
 * ExperienceTiers hands out, so it has to run before they are read. Damage ratios are found by
 * position, first damage type, then armour, and ErrorCheck reports lists whose order would break
 * that.
 */
#include "definitions/BattleDefsFile.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"
#include <numeric>

KV_RECORD(MatchRoundData, void, roundTime, manaPerSecond, abilityCooldownRate)
KV_RECORD(ArenaTierOverrideValues, void, arenaTier, manaRegenModifier, startingMana)
KV_RECORD(DamageRatioDef, void, id, ratios)
KV_RECORD(BattleDefsFile, void, heroLives, roundData, overtimeRoundData, startingMana, maxMana,
          arenaOverrideValues, engineDeathVictory, shuffleCards, introAnimationTime, tutorialTipTime,
          readyFightTime, endDelay, defenseConstant, ruvududoRespawn, degroupingRatio, degroupingExponent,
          degroupingForce, degroupingForceMinimum, experienceTiers, damageRatios, matchLength, firstWarning,
          finalWarning, overtimeLength, waitForReadyMessagesTime, overrideLevels, overrideCardLevel,
          overridePlayerLevel, friendOverrideLevelsEnabled, friendOverrideCardLevel,
          friendOverridePlayerLevel, friendOverrideLevelsWithRarity, friendOverrideLevelCommon,
          friendOverrideLevelRare, friendOverrideLevelEpic, friendOverrideLevelLegendary,
          friendOverrideLevelHero)

void BattleDefsFile::OnEnabled() {
    experienceSums.resize(experienceTiers.size());
    // partial_sum writes over existing elements, hence the resize before it. Tiers of 10, 20 and
    // 30 become 10, 30 and 60.
    std::partial_sum(experienceTiers.begin(), experienceTiers.end(), experienceSums.begin());
}

float DamageRatioDef::GetRatio(eArmorTypes armor) const { return GetValueOrDefaultAt(ratios, int(armor), 1); }

// A damage type beyond the list gets the neutral ratio 1, so the damage stays as it is.
float BattleDefsFile::DamageRatio(eDamageTypes damage, eArmorTypes armor) const {
    return InBounds(damageRatios, int(damage)) ? damageRatios[size_t(damage)].GetRatio(armor) : 1;
}

std::vector<std::string> BattleDefsFile::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Unless(!overrideLevels, "overrideLevels: only challenges of friends can have equal levels");
    problems.Unless(heroLives >= 1 && heroLives <= 15, "heroLives is {0}, not 1 to 15", heroLives);
    for (int type = 0; type < int(eDamageTypes::COUNT); ++type) {
        // The bounds test comes first because the other two index the list. The id must equal the
        // position, as DamageRatio never looks at ids.
        const bool complete = InBounds(damageRatios, type) && damageRatios[size_t(type)].id == type &&
                              damageRatios[size_t(type)].ratios.size() >= size_t(eArmorTypes::COUNT);
        problems.Unless(complete, "damageRatios: {0} is not in its place, with every armour",
                        eDamageTypes(type));
    }
    // Equal times pass, and so does an empty list.
    problems.Unless(std::is_sorted(roundData.begin(), roundData.end(),
                                   [](auto& a, auto& b) { return a.roundTime < b.roundTime; }),
                    "roundData is not in the order of its times");
    return problems.found;
}
