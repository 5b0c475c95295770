/*
 * Holds the checks that need concrete definition types, which keeps those headers out of
 * DefinitionProblems.hpp.
 */
#include "definitions/DefinitionProblems.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/PropDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"

void DefinitionProblems::UnlessCard(int id, std::string_view field, std::initializer_list<eCardType> types) {
    UnlessEnabled<CardDef>(id, field);
    const auto card = KivDefinition::LookupDefinition<CardDef>(id);
    // A missing card was already reported by UnlessEnabled, so it passes here, which also keeps
    // the null from being read.
    Unless(!card || std::ranges::count(types, card->cardType) > 0, "{0}: card {1} has the wrong type", field,
           id);
}

void DefinitionProblems::UnlessScriptKnows(std::string_view number, float id) {
    // Script numbers are floats, so 12.0 looks up id 12. Other words pass unchecked.
    if (number == "status") UnlessThere<StatusEffectDef>(int(id), number);
    if (number == "projectile") UnlessThere<ProjectileDef>(int(id), number);
    if (number == "troop") UnlessThere<TeamFighterDef>(int(id), number);
    if (number == "prop" || number == "mark") UnlessThere<PropDef>(int(id), number);
}
