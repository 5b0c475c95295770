/*
 * Decides which chests have fixed contents and checks the references between chests, sequences and
 * rewards. PromiseFixedRewards asks FixedRewards about each chest and passes what it finds to
 * ChestDef::Promise, which rewrites the amounts the chest tells of.
 */
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TutorialChestRewards, void, chestDefId, rewards)
KV_RECORD(ChestSequenceDef, void, id, chestDefId)
KV_RECORD(SpecialChestConditionDef, void, stat, value)
KV_RECORD(SpecialChestSequenceDef, KivDefinition, chestDefId, conditions)
KV_RECORD(ChestDataFile, void, hardCurrencySpeedUpCost, gemCostPerCrown, chestDefs, tutorialChestDefs,
          chestSequence, specialChests)

const std::vector<Ptr<RewardInst>>& ChestDataFile::FixedRewards(const ChestDef& chest) const {
    const auto tutorial = std::ranges::find(tutorialChestDefs, chest.id, &TutorialChestRewards::chestDefId);
    // An entry for the tutorial wins over the chest's own overrideRewards, even when its list is
    // empty. Of several entries for one chest the first counts. The reference points into this
    // file or the chest, so it lasts no longer than they do.
    return tutorial == tutorialChestDefs.end() ? chest.overrideRewards : tutorial->rewards;
}

void ChestDataFile::PromiseFixedRewards() {
    for (const auto& chest : chestDefs)
        if (const auto& rewards = FixedRewards(*chest); !rewards.empty()) chest->Promise(rewards);
}

std::vector<std::string> SpecialChestSequenceDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<ChestDef>(chestDefId, "chestDefId");
    // One condition with a statistic is enough. An empty list has none, so it is reported too.
    const bool conditioned = std::any_of(conditions.begin(), conditions.end(),
                                         [](const auto& c) { return c.stat != ePlayerStatType::None; });
    problems.Unless(conditioned, "no condition names a statistic");
    return problems.found;
}

std::vector<std::string> ChestDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    for (const auto& step : chestSequence) problems.UnlessEnabled<ChestDef>(step.chestDefId, "chestSequence");
    for (const auto& chest : tutorialChestDefs) {
        problems.UnlessEnabled<ChestDef>(chest.chestDefId, "tutorialChestDefs");
        for (const auto& reward : chest.rewards) problems.Add(RewardCheck(*reward));
    }
    return problems.found;
}
