/*
 * Works out what a chest holds at a tier, how it is described, and whether its definition is
 * sound. Gold, star shards and cards share one formula, AmountsForTier. Promise replaces the
 * chest's reward fields with fixed amounts, so that the same formula then yields exactly those at
 * every tier.
 */
#include "definitions/ChestDef.hpp"
#include "content/KivLoc.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"
#include "tuning/GameDef.hpp"
#include <cmath>

KV_RECORD(ChestCurrencyReward, void, chance, baseAmount, growthAmount, variance, maxAmount)
KV_RECORD(ChestCardReward, void, chance, uniqueMin, uniqueMax, baseAmount, growthAmount, variance, maxAmount,
          wildcardChance, wildcardAmountMultiplier)
KV_RECORD(ChestDef, KivDefinition, currencyType, cost, icon, skinId, overrideRewards, color, rarity, openTime,
          numCrownsToOpen, crownGrowth, openCrownMax, arenaTiered, cardOverrideChance,
          guaranteedOverrideAmount, adsRequired, goldRewards, starShardRewards, cardRewards)

static ChestAmounts AmountsForTier(float base, float growth, float variance, int most, float tier) {
    // Tier 1 gives the base itself. A base of 10 with a growth of 2.5 gives 17.5 at tier 4, cut to
    // 17.
    const int amount = int(std::floor(base + (tier - 1) * growth));
    const int largest = int(std::lrint((1 + variance) * float(amount)));   // halves to the even neighbour
    // From 17, a variance of 0.5 makes 25.5, rounded to 26, and a limit of 20 lowers that to 20.
    // The limit applies to largest alone, and smallest is at least 1 even when the amount is 0.
    return {amount, std::max(1, amount), most > 0 ? std::min(most, largest) : largest};
}

ChestAmounts ChestCurrencyReward::GetAmountsForTier(float tier) const {
    return AmountsForTier(baseAmount, growthAmount, variance, maxAmount, tier);
}

ChestAmounts ChestCardReward::GetAmountsForTier(float tier) const {
    return AmountsForTier(float(baseAmount), growthAmount, variance, maxAmount, tier);
}

std::string ChestDef::GetLocalizedName() const { return KivLoc::GetText(GetNameToken()); }

std::string ChestDef::GetLargeAndroidNotifIcon() const {
    // Rarities without an icon of their own get the general one.
    switch (rarity) {
    case eRarityType::Common: return "icon_notify_chest_common";
    case eRarityType::Rare: return "icon_notify_chest_rare";
    case eRarityType::Epic: return "icon_notify_chest_epic";
    case eRarityType::Legendary: return "icon_notify_chest_legendary";
    default: return "icon_notify_large";
    }
}

std::string ChestDef::GetTooltip() const {
    // The name stands between a colour tag and [-], which ends the colour.
    return Formatted("[{0}]{1}[-]\n{2}", RGBAHex(GameDefinition().GetRarityColor(rarity)), GetLocalizedName(),
                     KivLoc::GetText("ui_click_for_info"));
}

bool ChestDef::CanGiveWildcards(int& amount) const {
    amount = 0;
    for (const ChestCardReward& cards : cardRewards) {
        // The chance is a whole percentage, so only 100 and above count as sure. The amount comes
        // from baseAmount without growth: 5 cards at a multiplier of 0.5 make 2.5, rounded to 2.
        if (cards.wildcardChance > 99)
            amount += int(std::lrint(cards.wildcardAmountMultiplier * float(cards.baseAmount)));
    }
    return amount > 0;
}

void ChestDef::Promise(const std::vector<Ptr<RewardInst>>& rewards) {
    goldRewards = starShardRewards = {};
    // One entry for each rarity number, all with chance 0, so that the loop can index by rarity
    // and the rarities it doesn't reach promise nothing.
    cardRewards.assign(size_t(eRarityType::COUNT), {});
    for (const auto& reward : rewards) {
        if (reward->rewardType == eRewardType::SoftCurrency)
            goldRewards = {.chance = 1, .baseAmount = goldRewards.baseAmount + float(reward->amount)};
        if (reward->rewardType == eRewardType::HardCurrency)
            starShardRewards = {.chance = 1,
                                .baseAmount = starShardRewards.baseAmount + float(reward->amount)};
        const auto card =
            reward->rewardType == eRewardType::Card ? LookupDefinition<CardDef>(reward->defId) : nullptr;
        // Rewards that are no card, cards that aren't found and rarities outside the list add
        // nothing to the cards.
        if (!card || !InBounds(cardRewards, int(card->rarity))) continue;
        ChestCardReward& cards = cardRewards[size_t(card->rarity)];
        cards.chance = 1;
        cards.baseAmount += reward->amount;
    }
}

std::string ChestDef::ToString() const { return KivUtils::ToStringIdName(id, GetLocalizedName()); }

std::vector<std::string> ChestDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Unless(openTime >= 0, "openTime is negative");
    problems.Unless(currencyType == eCurrencyType::None || cost >= 1, "it is for sale but costs {0}", cost);
    for (const auto& reward : overrideRewards) problems.Add(RewardCheck(*reward));
    for (const ChestCardReward& cards : cardRewards) {
        // Turns the chance into one in so many: 0.33 gives 3.03, close enough to 3, while 0.4
        // gives 2.5 and is reported. Chances of 0, or of 1 and more, pass.
        const float inMany = cards.chance > 0 ? 1 / cards.chance : 1;
        problems.Unless(inMany <= 1 || std::abs(inMany - std::round(inMany)) < 0.05f,
                        "its page can tell a chance of one in three, but not of {0}", cards.chance);
    }
    return problems.found;
}
