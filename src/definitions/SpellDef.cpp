/*
 * Lists the fields of spells and their values for KV_RECORD and checks a spell's id, its
 * killedByToken and its values.
 */
#include "definitions/SpellDef.hpp"
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SpellValueDef, void, nameToken, descToken, desc, baseValue, growthValue, displayType, showInfo,
          iconName, sortOrder)
KV_RECORD(SpellDef, KivDefinition, requiresHero, requiresEnemyHero, availabilityBasedOnPrevCard, targetable,
          minTargetBounds, maxTargetBounds, damageType, showDamageType, killedByToken, values, script,
          spawnPrefabEffect, targettableClickSFX, castSFX, aiDecisionValues)
KV_RECORD(SpellDataFile, void, spells)

std::vector<std::string> SpellDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(CheckMatchId(id));
    problems.Unless(!killedByToken.empty(), "it has no killedByToken, by which the results name it");
    // Here desc is no text for players but the name by which the server finds the value, so
    // rewording it breaks that link. It is checked together with baseValue, the number at card
    // level 1.
    for (const SpellValueDef& value : values) problems.UnlessScriptKnows(value.desc, value.baseValue);
    return problems.found;
}
