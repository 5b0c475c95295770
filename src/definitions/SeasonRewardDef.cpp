/*
 * Turns a season reward into a RewardInst and leaves to it both whether collecting deserves a
 * reveal and, through RewardCheck, whether the data is right. A schema row keeps only ids and
 * looks up its two rewards at each call.
 */
#include "definitions/SeasonRewardDef.hpp"
#include "account/records/RewardRecords.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SeasonRewardDef, KivDefinition, rewardType, typeDefId, value)
KV_RECORD(SeasonRewardSchemaDef, void, id, seasonId, level, basicRewardDefId, premiumRewardDefId)

Ptr<RewardInst> SeasonRewardDef::ToRewardInst() const {
    auto reward = Ptr<RewardInst>::Make();
    // For random cards and wildcards typeDefId is a rarity; it goes into defId unchanged, so
    // readers of defId must look at rewardType first.
    reward->rewardType = rewardType;
    reward->defId = typeDefId;
    reward->amount = value;
    return reward;
}

bool SeasonRewardDef::CanShowReveal() const { return ToRewardInst()->CanShowReveal(); }

std::vector<std::string> SeasonRewardDef::ErrorCheck() const { return RewardCheck(*ToRewardInst()); }

Ptr<SeasonRewardDef> SeasonRewardSchemaDef::BasicReward() const {
    return KivDefinition::LookupDefinition<SeasonRewardDef>(basicRewardDefId);
}
Ptr<SeasonRewardDef> SeasonRewardSchemaDef::PremiumReward() const {
    return KivDefinition::LookupDefinition<SeasonRewardDef>(premiumRewardDefId);
}
