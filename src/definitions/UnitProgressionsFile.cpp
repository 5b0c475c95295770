/*
 * Answers what the next improvement of a card takes, from a table with one step per level.
 * OnEnabled indexes the steps by level; lookups and ErrorCheck read that index, so it has to run
 * before them.
 */
#include "definitions/UnitProgressionsFile.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(UnitLevelRarityProgression, void, amount, cost, xp)
KV_RECORD(UnitLevelProgression, void, level, rarityProgressions)
KV_RECORD(UnitProgressionsFile, void, levelProgressions)

Ptr<UnitLevelRarityProgression> UnitLevelProgression::GetProgressionForRarity(eRarityType rarity) const {
    // The rarity's number is the place in the list, so the list has to keep the order of
    // eRarityType.
    return GetValueOrDefaultAt(rarityProgressions, int(rarity));
}

void UnitProgressionsFile::OnEnabled() {
    // Of two steps for the same level, the first one stays.
    for (const auto& step : levelProgressions) byLevel.try_emplace(step->level, step);
}

Ptr<UnitLevelRarityProgression>
UnitProgressionsFile::GetProgressionForLevelAndRarity(int level, eRarityType rarity, bool* maxed) const {
    // With 10 steps, level 9 looks up step 10, and level 10 is maxed.
    const bool isMaxed = level >= int(levelProgressions.size());
    if (maxed) *maxed = isMaxed;
    const auto step = isMaxed ? byLevel.end() : byLevel.find(level + 1);
    return step == byLevel.end() ? nullptr : step->second->GetProgressionForRarity(rarity);
}

std::vector<std::string> UnitProgressionsFile::ErrorCheck() const {
    DefinitionProblems problems;
    // A doubled level shows up as a gap: steps 1, 2, 2 make three, and 3 isn't found.
    for (int level = 1; level <= int(levelProgressions.size()); ++level) {
        const auto step = byLevel.find(level);
        const bool complete =
            step != byLevel.end() && step->second->rarityProgressions.size() >= size_t(eRarityType::COUNT);
        problems.Unless(complete, "level {0} is not there for every rarity", level);
    }
    return problems.found;
}
