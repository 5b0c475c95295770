/*
 * Prepares the season data once it is loaded and answers questions about it by season and by time.
 * OnEnabled builds the private maps and the list seasonsByStart, on which most getters rely, so it
 * has to run before them. Times are not kept by the getters: callers pass now, and both ends of a
 * season or sale count as inside it. ErrorCheck reports mistakes as text, while repeated levels or
 * seasons and enabled sales without a season already throw during OnEnabled.
 */
#include "definitions/SeasonsDataFile.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "engine/core/Record.hpp"
#include <algorithm>
#include <stdexcept>

KV_RECORD(SeasonLevelDef, void, level, spRequired)
KV_RECORD(SeasonsDataFile, void, unlockedAtArenaTier, seasonTime, seasonDefs, levelDefs, rewardDefs,
          rewardSchemaDefs, challengeDefs, challengeSchemaDefs, seasonPassDefs, seasonSaleDefs)

void SeasonsDataFile::OnEnabled() {
    RebuildDefs();
    // A repeated level must stop the loading: MaxLevel counts levelDefs, so with a duplicate it
    // would exceed the number of different levels in the map.
    for (const auto& def : levelDefs) {
        if (!levels.try_emplace(def->level, def).second)
            throw std::runtime_error(Formatted("Season level {0} is there twice", def->level));
    }
    for (const auto& row : rewardSchemaDefs) rewardsBySeason[row->seasonId].push_back(row);
    // GetRewardListForSeason promises its rows by level. The stable sort keeps rows of the same
    // level in the order of the file.
    for (auto& [season, rows] : rewardsBySeason)
        std::stable_sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a->level < b->level; });
    for (const auto& place : challengeSchemaDefs) challengesBySeason[place->seasonId].push_back(place);
    // This has to come before SortSales, which takes its seasons from seasonsByStart, and that
    // list is filled here.
    ReadSeasonTimes();
    SortSales();
}

void SeasonsDataFile::ReadSeasonTimes() {
    for (const auto& season : seasonDefs) {
        // All seasons begin and end at the one seasonTime, whereas a sale brings its own
        // startHour. Disabled seasons get their times too.
        season->startDateTime = ReadDate(season->startDate, seasonTime);
        season->endDateTime = ReadDate(season->endDate, seasonTime);
    }
    seasonsByStart = seasonDefs;
    std::stable_sort(seasonsByStart.begin(), seasonsByStart.end(),
                     [](auto& a, auto& b) { return a->startDateTime < b->startDateTime; });
    // Links each season to the one that starts after it. Starting at 1 leaves zero or one season
    // without a link, and the last season's nextSeasonDef is not touched.
    for (size_t i = 1; i < seasonsByStart.size(); ++i)
        seasonsByStart[i - 1]->nextSeasonDef = seasonsByStart[i];
}

void SeasonsDataFile::SortSales() {
    // Each season gets an empty list first. That finds repeated ids, and lets the loop below tell
    // a season without sales from a season that does not exist.
    for (const auto& season : seasonsByStart) {
        if (!salesBySeason.try_emplace(season->id).second)
            throw std::runtime_error(Formatted("Season {0} is there twice", season->id));
    }
    for (const auto& sale : seasonSaleDefs) {
        // A disabled sale is neither dated nor listed, so its date may be unreadable and its
        // season unknown without stopping the loading.
        if (!sale->enabled) continue;
        const auto ofSeason = salesBySeason.find(sale->seasonId);
        if (ofSeason == salesBySeason.end())
            throw std::runtime_error(Formatted("Sale {0} is in no season", sale->id));
        sale->startDateTime = ReadDate(sale->startDate, sale->startHour);
        // The cast widens the minutes before they are multiplied, so a long duration cannot
        // overflow an int. A sale from 15:00 with 90 minutes adds 5400 seconds and ends at 16:30.
        sale->endDateTime = sale->startDateTime + TimeSpan::FromSeconds(60 * int64_t(sale->durationMinutes));
        ofSeason->second.push_back(sale);
    }
}

Ptr<SeasonLevelDef> SeasonsDataFile::GetLevelDef(int level) const { return ValueOrDefault(levels, level); }

// Hands out a reference instead of a copy; a season without an entry gets the shared empty list,
// so callers can loop without a check. The lookup adds nothing to the map.
template <class T> static const std::vector<T>& ListOf(const IntMap<std::vector<T>>& lists, int seasonId) {
    const auto found = lists.find(seasonId);
    return found == lists.end() ? Empty::List<T> : found->second;
}

const std::vector<Ptr<SeasonRewardSchemaDef>>& SeasonsDataFile::GetRewardListForSeason(int seasonId) const {
    return ListOf(rewardsBySeason, seasonId);
}

const std::vector<Ptr<SeasonChallengeSchemaDef>>&
SeasonsDataFile::GetChallengesForSeason(int seasonId) const {
    return ListOf(challengesBySeason, seasonId);
}

std::vector<Ptr<SeasonPassDef>> SeasonsDataFile::GetAvailableSeasonPasses(int seasonId) const {
    std::vector<Ptr<SeasonPassDef>> passes;
    for (const auto& pass : seasonPassDefs)
        if (pass->enabled && pass->seasonId == seasonId) passes.push_back(pass);
    // Sorting comes before the cut below, so the passes kept are those with the lowest sortOrder
    // and not the first ones in the file.
    std::stable_sort(passes.begin(), passes.end(),
                     [](auto& a, auto& b) { return a->sortOrder < b->sortOrder; });
    if (passes.size() > PASSES_OF_A_SEASON) passes.resize(PASSES_OF_A_SEASON);
    return passes;
}

Ptr<SeasonSaleDef> SeasonsDataFile::GetSaleForType(int seasonId, eSeasonSaleType type, DateTime now) const {
    // Only enabled sales are in these lists. If two of the same type overlap, the earlier one in
    // the file wins; SeasonSaleDef::ErrorCheck reports such pairs.
    for (const auto& sale : ListOf(salesBySeason, seasonId))
        if (sale->itemType == type && sale->startDateTime <= now && now <= sale->endDateTime) return sale;
    return nullptr;
}

Ptr<SeasonDef> SeasonsDataFile::CurrentSeason(DateTime now) const {
    // Where one season ends at the very moment the next starts, both match, and the one listed
    // first in seasonDefs is returned.
    for (const auto& season : seasonDefs)
        if (season->startDateTime <= now && now <= season->endDateTime) return season;
    return nullptr;
}

Ptr<SeasonDef> SeasonsDataFile::NextSeason(DateTime now) const {
    // The list is ordered by start, so the first season still to come is also the nearest. One
    // that starts exactly now counts as current, not as next.
    for (const auto& season : seasonsByStart)
        if (season->startDateTime > now) return season;
    return nullptr;
}

Ptr<SeasonDef> SeasonsDataFile::SeasonLike(int seasonId) const {
    if (const auto known = KivDefinition::LookupDefinition<SeasonDef>(seasonId)) return known;
    // Themes repeat, so ids that differ by a multiple of the highest themeId are taken as alike.
    // With 4 themes, an unknown season 3 matches season 11, since 11 - 3 = 8 is divisible by 4.
    // Starting at 1 keeps the remainder below from dividing by zero. The first match in file order
    // is returned, and a seasonId of 0 or less finds none.
    int themes = 1;
    for (const auto& season : seasonDefs) themes = std::max(themes, season->themeId);
    for (const auto& season : seasonDefs)
        if (seasonId > 0 && (season->id - seasonId) % themes == 0) return season;
    return nullptr;
}

std::vector<std::string> SeasonsDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessIdsDiffer(rewardSchemaDefs, "rewardSchemaDefs");
    problems.UnlessIdsDiffer(challengeSchemaDefs, "challengeSchemaDefs");
    // OnEnabled has ruled out duplicates, so finding every level from 1 to the count proves that
    // there are no gaps. Levels 1, 2 and 4 give a MaxLevel of 3, and level 3 is reported.
    for (int level = 1; level <= MaxLevel(); ++level)
        problems.Unless(levels.contains(level), "season level {0} is missing", level);
    for (const auto& row : rewardSchemaDefs) {
        problems.UnlessThere<SeasonDef>(row->seasonId, "rewardSchemaDefs");
        problems.UnlessNoneOrThere<SeasonRewardDef>(row->basicRewardDefId, "rewardSchemaDefs");
        problems.UnlessNoneOrThere<SeasonRewardDef>(row->premiumRewardDefId, "rewardSchemaDefs");
    }
    for (const auto& place : challengeSchemaDefs) {
        if (!place->enabled) continue;
        problems.UnlessThere<SeasonDef>(place->seasonId, "challengeSchemaDefs");
        problems.UnlessThere<SeasonChallengeDef>(place->challengeDefId, "challengeSchemaDefs");
    }
    for (const auto& season : seasonDefs) {
        // The list is already cut to PASSES_OF_A_SEASON, so a different size here means too few
        // enabled passes.
        const size_t passes = GetAvailableSeasonPasses(season->id).size();
        problems.Unless(!season->enabled || passes == PASSES_OF_A_SEASON,
                        "season {0} has {1} passes, not {2}", season->id, passes, PASSES_OF_A_SEASON);
    }
    return problems.found;
}
