/*
 * Gives rewards two orders, one for revealing and one for listing. Each builds a tuple for a
 * reward, and the tuples are compared field by field, so a later field matters only when the
 * earlier ones are equal.
 */
#include "screens/rewards/RewardOrder.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/Event.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "screens/rewards/RewardLook.hpp"

using enum eRewardType;

static std::tuple<eRewardType, int, bool, int> RevealKey(const RewardInst& reward) {
    switch (reward.rewardType) {
    case HardCurrency:
    case SoftCurrency: return {reward.rewardType, 0, false, -reward.amount};
    case eRewardType::Skin:
    case Emote: return {reward.rewardType, 0, false, -reward.defId};
    case Card: return {Card, int(RewardLook::Of(reward).rarity), false, -reward.amount};
    // Wildcards are filed under Card so that they mix with cards by rarity. With equal rarity,
    // `true` sorts them after the cards.
    case WildCardOfRarity: return {Card, reward.defId, true, 0};
    default: return {reward.rewardType, 0, false, 0};
    }
}

bool IsRevealedBefore(const RewardInst& a, const RewardInst& b) { return RevealKey(a) < RevealKey(b); }

static std::tuple<ptrdiff_t, eRarityType, int> ListKey(const RewardInst& reward) {
    // The position in RANKS is the first key. A type that isn't listed, such as SeasonSPBoost,
    // gets 9, the end, and so follows all the others.
    constexpr std::array RANKS{SoftCurrency, HardCurrency,      Card,  RandomCardOfRarity, ProfileIcon,
                               Emote,        eRewardType::Skin, Chest, WildCardOfRarity};
    const bool byAmount =
        Contains(std::array{SoftCurrency, HardCurrency, Card, eRewardType::Skin}, reward.rewardType);
    return {std::ranges::find(RANKS, reward.rewardType) - RANKS.begin(), RewardLook::Of(reward).rarity,
            byAmount ? reward.amount : 0};
}

bool IsListedBefore(const RewardInst& a, const RewardInst& b) { return ListKey(a) < ListKey(b); }
