/*
 * Works out what quest stages pay and checks quests and their schedule. Init first picks the
 * stages that exist, and ErrorCheck reads only those, so it needs Init to have run. The schedule's
 * check needs the moments that its file fills in.
 */
#include "definitions/QuestDef.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/KivUtils.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(QuestRewardDef, void, goal, goalGrowth, rewardType, typeDefId, value, growth)
KV_RECORD(QuestTemplateDef, KivDefinition, nameToken, descToken, styleDefId, progressiveGrowth, rewards)
KV_RECORD(QuestColorStyleDef, KivDefinition, backingLightColor, backingDarkColor, progressBarBg,
          progressBarFill)
KV_RECORD(QuestScheduleDef, KivDefinition, startDate, startTime, durationMinutes, questTemplateId)

Ptr<RewardInst> QuestRewardDef::RewardAt(int arenaTier) const {
    if (rewardType == eRewardType::None) return Ptr<RewardInst>::Make();
    // With value 50 and growth 10, tier 3 pays 50 + 10 * 2 = 70. A growth of zero or below leaves
    // the value as it is.
    return Ptr<RewardInst>::Make(
        RewardInst{rewardType, typeDefId, growth > 0 ? value + growth * (arenaTier - 1) : value});
}

void QuestTemplateDef::Init() {
    validRewards = rewards;
    // Only the copied list shrinks: rewards keeps its empty stages, and both lists share the
    // stages themselves.
    std::erase_if(validRewards, [](auto& stage) { return stage->rewardType == eRewardType::None; });
}

std::string QuestTemplateDef::ToString() const {
    return KivUtils::ToStringIdName(id, KivLoc::GetText(nameToken));
}

std::vector<std::string> QuestTemplateDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Unless(!progressiveGrowth || validRewards.size() == 1,
                    "with progressiveGrowth it has one stage");
    problems.UnlessThere<QuestColorStyleDef>(styleDefId, "styleDefId");
    // At tier 1 growth adds nothing, so the plain value is checked.
    for (const auto& stage : validRewards) problems.Add(RewardCheck(*stage->RewardAt(1)));
    return problems.found;
}

std::vector<std::string> QuestScheduleDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<QuestTemplateDef>(questTemplateId, "questTemplateId");
    for (const auto& other : GetDefs<QuestScheduleDef>()) {
        // Disabled slots have no moments to compare. IsRunning includes both ends, so a slot that
        // starts exactly when another ends counts as overlapping.
        const bool apart = other->id == id || !other->enabled || other->startDateTime > endDateTime ||
                           startDateTime > other->endDateTime;
        problems.Unless(apart, "it runs at the same time as {0}", other->id);
    }
    return problems.found;
}
