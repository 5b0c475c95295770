/*
 * Holds the messages by which the store spends in-game currency, opens chests, collects rewards
 * and sells from the limited shop. A request names just what is wanted, by id, slot or amount, and
 * the response brings back rewards and the new state of whatever has changed. Objects inside a
 * response are made along with it, so before it is filled they are empty rather than null.
 */
#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// What the store gives for anything but money.

struct PurchaseHardForSoftRequest : AuthenticatedServerRequest {
    int hardCurrency = 0;   // to spend
};
struct PurchaseHardForSoftResponse : BaseServerResponse {
    int newHardCurrency = 0;
    int newSoftCurrency = 0;
    // Until an answer fills it, its valid flag is false, so check that before using the rest.
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
};

struct PurchaseIAPDailyItemRequest : AuthenticatedServerRequest {
    int slotIndex = 0;
};
struct PurchaseIAPDailyItemResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    // The whole daily store after the purchase, with its items, skins and expiry time, not just
    // the slot that was bought.
    Ptr<PlayerDailyStoreData> dailyStoreData = Ptr<PlayerDailyStoreData>::Make();
};

struct PurchaseIAPChestRequest : AuthenticatedServerRequest {
    int iapChestDefId = 0;
};
struct PurchaseIAPChestResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct PurchaseGoldItemRequest : AuthenticatedServerRequest {
    int id = 0;
};
struct PurchaseGoldItemResponse : BaseServerResponse {
    // Balances are 64 bits wide here, while PurchaseHardForSoftResponse has them as int; mind the
    // width when passing them on.
    int64_t newHardCurrencyBalance = 0;
    int64_t newSoftCurrencyBalance = 0;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
};

struct VipBundleCollectRequest : AuthenticatedServerRequest {
    int idToCollect = 0;
};
struct VipBundleCollectResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    Ptr<PlayerVIPData> updatedData = Ptr<PlayerVIPData>::Make();
};

struct GetAdDataRequest : AuthenticatedServerRequest {};
struct AdDataResponse : BaseServerResponse {
    Ptr<AdData> ourEntry = Ptr<AdData>::Make();
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    Ptr<FreeItemData> freeItemData = Ptr<FreeItemData>::Make();
};

struct AdDataCollectChestResponse : BaseServerResponse {
    Ptr<AdData> ourEntry = Ptr<AdData>::Make();
    Ptr<RewardData> chestRewardData = Ptr<RewardData>::Make();
};

struct CollectFreeItemRequest : AuthenticatedServerRequest {};
struct CollectFreeItemResponse : BaseServerResponse {
    Ptr<FreeItemData> freeItemData = Ptr<FreeItemData>::Make();
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct LimitedShopUpdateResponse : BaseServerResponse {
    // Check it before shopData, which is an object even when no shop is open, with an id of 0 and
    // no items.
    bool validShop = false;   // one is open
    Ptr<LimitedShopInst> shopData = Ptr<LimitedShopInst>::Make();
};

struct PurchaseLimitedShopItemRequest : AuthenticatedServerRequest {
    int shopDefId = 0;
    int itemDefId = 0;
};
struct PurchaseLimitedShopItemResponse : BaseServerResponse {
    Ptr<RewardData> reward = Ptr<RewardData>::Make();
    // Comes with the purchase counts of its items, from which IsSold and IsOwned are worked out.
    Ptr<LimitedShopInst> shopData = Ptr<LimitedShopInst>::Make();
};
