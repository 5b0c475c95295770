/*
 * Ties the rewards of a daily bonus to the bonus itself and checks both kinds of record. A reward
 * names its bonus by id, and the bonus finds its rewards by searching the registered definitions
 * for that id, so the records have to be loaded before RewardInsts or the check of a reward can
 * work.
 */
#include "definitions/DailyBonusDef.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/Event.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eDailyBonusIncentiveType, NonConsecutive, Consecutive, Monthly)
KV_RECORD(DailyContent, void, titleToken, subTitleToken, descStartToken, descNumber, descEndToken, heroImage,
          heroBGImage, maxDayToShowThis)
KV_RECORD(DailyBonusInitiativeDef, KivDefinition, initiativeType, beginDate, endDate, presentStatType,
          statRequired, sortOrder, dayContent)
KV_RECORD(DailyBonusRewardDef, KivDefinition, dailyBonusIncentiveDefId, reward, day)
KV_RECORD(DailyBonusInitiativeDataFile, void, dailyBonusInitiativeDefs, dailyBonusRewardDefs)

DailyBonusRewardDef::DailyBonusRewardDef() : reward(Ptr<RewardInst>::Make()) {}

std::vector<std::string> DailyBonusRewardDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<DailyBonusInitiativeDef>(dailyBonusIncentiveDefId, "dailyBonusIncentiveDefId");
    // The constructor makes an empty RewardInst, so a record that leaves the field out still has
    // one to look at here.
    problems.Add(RewardCheck(*reward));
    return problems.found;
}

// The rewards are shared with their definitions, not copied. A bonus that no reward names gives an
// empty list.
std::vector<Ptr<RewardInst>> DailyBonusInitiativeDef::RewardInsts() const {
    std::vector<Ptr<DailyBonusRewardDef>> days;
    for (const auto& def : GetDefs<DailyBonusRewardDef>())
        if (def->dailyBonusIncentiveDefId == id) days.push_back(def);
    // Days 3, 1, 2 come out as 1, 2, 3. The sort is stable, so two rewards of the same day keep
    // the order in which GetDefs gave them.
    std::stable_sort(days.begin(), days.end(), [](auto& a, auto& b) { return a->day < b->day; });
    std::vector<Ptr<RewardInst>> rewards;
    for (const auto& day : days) rewards.push_back(day->reward);
    return rewards;
}

std::vector<std::string> DailyBonusInitiativeDef::ErrorCheck() const {
    // Two dates or none are fine. After this line one readable date means two, so ReadDate cannot
    // throw below. Equal dates pass, too.
    if (IsDate(beginDate) != IsDate(endDate)) return {"it has one date only"};
    if (IsDate(beginDate) && ReadDate(endDate) < ReadDate(beginDate)) return {"it ends before it begins"};
    return {};
}
