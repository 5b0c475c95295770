#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// What is bought with the game's own currencies.

struct PurchaseHardForSoftRequest : AuthenticatedServerRequest {
    int hardCurrency = 0;   // to spend
};
struct PurchaseHardForSoftResponse : BaseServerResponse {
    int newHardCurrency = 0;
    int newSoftCurrency = 0;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
};

struct LimitedShopUpdateResponse : BaseServerResponse {
    bool validShop = false;   // one is open
    Ptr<LimitedShopInst> shopData = Ptr<LimitedShopInst>::Make();
};

struct PurchaseLimitedShopItemRequest : AuthenticatedServerRequest {
    int shopDefId = 0;
    int itemDefId = 0;
};
struct PurchaseLimitedShopItemResponse : BaseServerResponse {
    Ptr<RewardData> reward = Ptr<RewardData>::Make();
    Ptr<LimitedShopInst> shopData = Ptr<LimitedShopInst>::Make();
};
