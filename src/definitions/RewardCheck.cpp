/*
 * Collects what is wrong with one reward: first its amount, then what its type needs. The meaning
 * of defId depends on that type: a definition's id for skins, chests, cards, emotes and icons, but
 * a rarity for the two rarity types. Checks go on after a problem, so one reward can report
 * several.
 */
#include "definitions/RewardCheck.hpp"
#include "account/records/RewardRecords.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SkinDef.hpp"

static bool IsArenaTier(int tier) {
    return std::ranges::any_of(KivDefinition::GetDefs<ArenaDef>(),
                               [tier](auto& arena) { return arena->tierNumber == tier; });
}

std::vector<std::string> RewardCheck(const RewardInst& reward) {
    DefinitionProblems problems;
    problems.Unless(reward.amount >= 1, "a reward of {0} pieces", reward.amount);
    switch (reward.rewardType) {
    case eRewardType::HardCurrency:
    case eRewardType::SoftCurrency:
    case eRewardType::SeasonSPBoost: break;
    case eRewardType::Skin: problems.UnlessEnabled<SkinDef>(reward.defId, "reward"); break;
    case eRewardType::Chest:
        problems.UnlessEnabled<ChestDef>(reward.defId, "reward");
        // Tier -1 passes without naming an arena; other tiers need an arena with that tierNumber.
        problems.Unless(reward.tier == -1 || IsArenaTier(reward.tier),
                        "a chest of tier {0}, which no arena has", reward.tier);
        break;
    case eRewardType::Card: problems.UnlessEnabled<CardDef>(reward.defId, "reward"); break;
    case eRewardType::Emote: problems.UnlessEnabled<EmoteDef>(reward.defId, "reward"); break;
    case eRewardType::ProfileIcon:
        problems.UnlessEnabled<PlayerProfileIconDef>(reward.defId, "reward");
        break;
    case eRewardType::RandomCardOfRarity:
    case eRewardType::WildCardOfRarity:
        // Here defId is cast from a rarity, so it must lie from 0 to COUNT - 1.
        problems.Unless(reward.defId >= 0 && reward.defId < int(eRarityType::COUNT), "a reward of rarity {0}",
                        reward.defId);
        break;
    // None ends here too, so callers must drop empty rewards first. A new type is refused until it
    // gets its own case.
    default: problems.Unless(false, "{0} cannot be given here", reward.rewardType);
    }
    return problems.found;
}
