#include "definitions/ChestDataFile.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TutorialChestRewards, void, chestDefId, rewards)
KV_RECORD(ChestSequenceDef, void, id, chestDefId)
KV_RECORD(SpecialChestConditionDef, void, stat, value)
KV_RECORD(SpecialChestSequenceDef, KivDefinition, chestDefId, conditions)
KV_RECORD(ChestDataFile, void, hardCurrencySpeedUpCost, gemCostPerCrown, chestDefs, tutorialChestDefs,
          chestSequence, specialChests)

std::vector<std::string> SpecialChestSequenceDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<ChestDef>(chestDefId, "chestDefId");
    const bool conditioned = std::any_of(conditions.begin(), conditions.end(),
                                         [](const auto& c) { return c.stat != ePlayerStatType::None; });
    problems.Unless(conditioned, "no condition names a statistic");
    return problems.found;
}

std::vector<std::string> ChestDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    for (const auto& step : chestSequence) problems.UnlessEnabled<ChestDef>(step.chestDefId, "chestSequence");
    for (const auto& chest : tutorialChestDefs)
        problems.UnlessEnabled<ChestDef>(chest.chestDefId, "tutorialChestDefs");
    return problems.found;
}
