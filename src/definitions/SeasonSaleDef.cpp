/*
 * Checks one sale of the season's shop, by itself and against the other sales. The comparison uses
 * startDateTime and endDateTime, which SeasonsDataFile::SortSales fills in, so that must have run
 * before.
 */
#include "definitions/SeasonSaleDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/SeasonDef.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSeasonSaleType, None, TierUp, Chest, COUNT)
KV_RECORD(SeasonSaleDef, KivDefinition, seasonId, startDate, startHour, durationMinutes, itemType, salePrice)

std::vector<std::string> SeasonSaleDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<SeasonDef>(seasonId, "seasonId");
    problems.Unless(durationMinutes >= 1, "it takes {0} minutes", durationMinutes);
    problems.Unless(itemType == eSeasonSaleType::TierUp || itemType == eSeasonSaleType::Chest,
                    "{0} is not for sale", itemType);
    for (const auto& other : GetDefs<SeasonSaleDef>()) {
        // Sales may touch only with a gap, because both ends belong to a sale: one ending at 11:00
        // clashes with one of the same itemType starting at 11:00. The season plays no part in the
        // comparison.
        const bool apart = other->id == id || !other->enabled || other->itemType != itemType ||
                           other->startDateTime > endDateTime || startDateTime > other->endDateTime;
        problems.Unless(apart, "it is on at the same time as {0}", other->id);
    }
    return problems.found;
}
