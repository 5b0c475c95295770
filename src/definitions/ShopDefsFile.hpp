/*
 * Gathers what the shop offers, with the timing and prices that go with it. The members are filled
 * from data, and the initial values stand where nothing else is set. GetUnlockTierForSlot reads
 * the tiers of the daily store, and ErrorCheck compares the lists with each other and with other
 * definitions.
 */
#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "definitions/StoreItemDefs.hpp"
#include "definitions/StoreOfferDefs.hpp"

class ShopDefsFile : public KivJSONDefinitionFile<ShopDefsFile> {
public:
    // Enabled items here, in packages and in valueBundles need an identifier that no other of them
    // uses.
    std::vector<Ptr<IAPStarShardItemDef>> starShardItems;
    std::vector<Ptr<IAPGoldItemDef>> goldItems;
    std::vector<Ptr<IAPChestDef>> chests;
    std::vector<SocialRewardDef> socialMediaRewards;
    int dailyItemRefreshOffset = 5;
    // 1440 minutes are 24 hours.
    int dailyItemsRefreshMinutes = 1440;
    std::vector<Ptr<IAPDailyShopItemSet>> itemSets;
    std::vector<Ptr<IAPDailyShopItemDef>> dailyItemDefs;
    // The arena tier that opens each place of the daily store.
    std::vector<int> slotUnlockTiers = {0, 0, 0, 1, 2, 3};
    RewardedAdsConfig rewardedAdsConfig;
    std::vector<Ptr<RewardedAdChestDef>> chestSequenceAds;
    std::vector<ShopSkinDef> skinsForSale;
    std::vector<ShopSkinDefOverride> overrideSkinsForSale;
    int cardShardCostWithSkin = 800;   // hard currency for the hero's card, bought with one of his skins
    // In minutes: 240 are four hours.
    int freeItemTimeMins = 240;
    std::vector<Ptr<FreeItemDef>> freeItems;
    std::vector<Ptr<VipBundleDef>> vipBundleDefs;
    std::vector<Ptr<IAPOfferDef>> offers;
    std::vector<Ptr<IAPHeroOfferDef>> heroOffers;
    std::vector<Ptr<IAPHeroPackageDef>> packages;
    std::vector<Ptr<IAPValueBundleDef>> valueBundles;
    std::vector<Ptr<IAPEventOfferDef>> eventOffers;
    std::vector<Ptr<IAPScheduledOfferDef>> schedule;

    // The slot counts from 0 and is clamped to the list: with the initial tiers slot 4 needs tier
    // 2, and slot 9 takes the last entry, 3.
    int GetUnlockTierForSlot(int slot) const;
    std::vector<std::string> ErrorCheck() const override;
};
