/*
 * Builds the standard row of rewards for watching advertisements, works out what one pays at an
 * arena tier, and finds the title of a social reward.
 */
#include "definitions/RewardedAdsConfig.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Record.hpp"
#include <cmath>

KV_RECORD(AdRewardContent, void, currency, amount)
KV_RECORD(RewardedAdsConfig, void, dailyWatchCount, secondCooldown, softGrowth, hardGrowth, softCap, hardCap,
          dailyWatchChestRushCount, canWatchAdToRushChest, watchAdCrownAmount, adRewards)
KV_RECORD(RewardedAdChestDef, KivDefinition, chestDefId, adsRequired)
KV_RECORD(FreeItemDef, KivDefinition, dailyShopItemId)
KV_RECORD(SocialRewardDef, void, reward, platform, iconName, url, radialColor, gradientTop, gradientBottom)

std::vector<AdRewardContent> RewardedAdsConfig::FirstLadder() {
    std::vector<AdRewardContent> ladder(10, {eCurrencyType::SoftCurrency, 100});
    // Counted from 1, the fifth and tenth advertisements pay hard currency, the others soft.
    ladder[4] = ladder[9] = {eCurrencyType::HardCurrency, 20};
    return ladder;
}

int RewardedAdsConfig::GetGrowthValue(const AdRewardContent& content, int arenaTier) const {
    const auto grown = [&](float growth, int cap) {
        // Amount 50 with growth 10 and cap 100 pays 80 at tier 4, and 100 instead of 120 at tier
        // 8. The cap holds at tier 1 as well.
        return std::min(cap, content.amount + int(std::floor(float(arenaTier - 1) * growth)));
    };
    switch (content.currency) {
    case eCurrencyType::SoftCurrency: return grown(softGrowth, softCap);
    case eCurrencyType::HardCurrency: return grown(hardGrowth, hardCap);
    default: return 0;
    }
}

std::string SocialRewardDef::Title() const {
    // The platform's number is part of the text's key, so renumbering the enum changes which text
    // is found.
    return KivLoc::GetText("social_media_platform_CTA_" + std::to_string(int(platform)));
}
