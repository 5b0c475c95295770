/*
 * Supplies the texts of an ability and checks what it refers to. Name and description are not
 * stored: each call looks them up by a token built from the id, so a changed id needs new texts
 * too.
 */
#include "definitions/AbilityDef.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/AOEDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eGrowthAbilityMap, None, Radius1, Radius2, Angle1, Angle2)
KV_ENUM(eAbilityVariableMap, This, Value0, Value1, Value2, Value3, Value4, DamageType, IntValue0, IntValue1,
        IntValue2, IntValue3, IntValue4, AOEID)
KV_RECORD(GrowthValueDef, void, niceName, value, growth, mapToValue)
KV_RECORD(AbilityDef, KivDefinition, luaScript, vibrateController, vibrationIntensity, vibrationDuration,
          cost, coolDown, AOEDefId, suppressAutoAttack, requireTargets, isAutoAttack, isUltimate,
          useAnimation, damageType, leavesTracer, chargeValue, uiAbilityIcon, uiAbilityIconDisabled,
          activatedFromUi, uiSortOrder, growthValues)
KV_RECORD(AbilityDataFile, void, abilities)

std::string AbilityDef::Name() const { return KivLoc::GetText("ui_ability_name_" + std::to_string(id)); }
std::string AbilityDef::Desc() const { return KivLoc::GetText("ui_ability_desc_" + std::to_string(id)); }

std::string AbilityDef::CoolDownString() const {
    // Two templates are filled in turn, both through {TIME}: the number goes into the text for
    // seconds, and that result goes into the recharge text. This leaves word order to each
    // language.
    const std::string seconds =
        TextWith("date_time_seconds", "{TIME}", Localized(Formatted("{0}", coolDown)));
    return TextWith("ui_recharge_time", "{TIME}", seconds);
}

std::vector<std::string> AbilityDef::ErrorCheck() const {
    DefinitionProblems problems;
    // Abilities have a rule for the id itself, on top of the references below.
    problems.Add(CheckMatchId(id));
    problems.UnlessNoneOrEnabled<AOEDef>(AOEDefId, "AOEDefId");
    // The name is checked together with the starting value only; growth and mapToValue are not
    // looked at.
    for (const GrowthValueDef& value : growthValues) problems.UnlessScriptKnows(value.niceName, value.value);
    return problems.found;
}
