/*
 * Lists the fields of a season pass for KV_RECORD and checks the contents of one pass. ErrorCheck
 * collects all problems it meets rather than stopping at the first, so an empty result means that
 * each condition held.
 */
#include "definitions/SeasonPassDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SeasonPassDef, KivDefinition, identifier, seasonId, sortOrder, gemCost, logUSDAmount, savingsValue,
          spMultiplier, gems, gold, cardDefId, cardAmount, chestDefId, profileIconId, skinDefId)

std::vector<std::string> SeasonPassDef::ErrorCheck() const {
    DefinitionProblems problems;
    // Exactly one way to pay: an identifier with gemCost 500 is reported, and so is an empty
    // identifier with gemCost 0.
    problems.Unless(identifier.empty() == (gemCost > 0), "it needs either a product or a price");
    problems.Unless(gemCost >= 0 && gems >= 0 && gold >= 0 && spMultiplier >= 0, "a number is negative");
    problems.UnlessThere<SeasonDef>(seasonId, "seasonId");
    problems.UnlessNoneOrEnabled<CardDef>(cardDefId, "cardDefId");
    // The amount matters only when a card is named. With cardDefId -1 any amount passes; with a
    // card, 0 is reported.
    problems.Unless(cardDefId == -1 || cardAmount >= 1, "it gives {0} cards", cardAmount);
    problems.UnlessNoneOrEnabled<ChestDef>(chestDefId, "chestDefId");
    problems.UnlessNoneOrEnabled<PlayerProfileIconDef>(profileIconId, "profileIconId");
    problems.UnlessNoneOrEnabled<SkinDef>(skinDefId, "skinDefId");
    return problems.found;
}
