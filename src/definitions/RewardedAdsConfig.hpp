#pragma once
#include "account/records/FriendRecords.hpp"
#include "content/KivDefinition.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Math.hpp"

struct RewardInst;

struct AdRewardContent {
    eCurrencyType currency = eCurrencyType::SoftCurrency;
    int amount = 0;   // at arena tier 1
};

// What players get for watching advertisements.
struct RewardedAdsConfig {
    int dailyWatchCount = 20;
    int secondCooldown = 120;
    float softGrowth = 10;   // for each arena tier above 1
    float hardGrowth = 0;
    int softCap = 100;
    int hardCap = 100;
    int dailyWatchChestRushCount = 20;
    bool canWatchAdToRushChest = true;
    int watchAdCrownAmount = 1;                               // for a chest
    std::vector<AdRewardContent> adRewards = FirstLadder();   // one for each advertisement, in this order

    int GetGrowthValue(const AdRewardContent& content, int arenaTier) const;   // what it pays there

private:
    static std::vector<AdRewardContent> FirstLadder();
};

class RewardedAdChestDef : public KivDefinition {
public:
    int chestDefId = 0;
    int adsRequired = 0;
};

class FreeItemDef : public KivDefinition {
public:
    int dailyShopItemId = 0;
};

// For following the game on a social network.
struct SocialRewardDef {
    Ptr<RewardInst> reward;
    eSocialMediaPlatform platform = eSocialMediaPlatform::None;
    std::string iconName;
    std::string url;
    Color radialColor = Color::CLEAR;
    Color gradientTop = Color::CLEAR;
    Color gradientBottom = Color::CLEAR;

    std::string Title() const;
};
