#pragma once
#include "account/records/RewardRecords.hpp"
#include <glm/ext/vector_float3.hpp>

class LimitedShopDef;
class LimitedShopItemDef;
struct LimitedShopItemDefJunction;

// Times are unix seconds.

enum class eScheduledOfferType { Event, Time };

struct PlayerPurchaseData {
    std::string identifier;   // of the store's product
    int purchaseCount = 0;
    int64_t firstPurchaseUnixTimestamp = 0;
    int64_t lastPurchaseUnixTimestamp = 0;
};

struct PlayerHeroPackageData {
    int packageId = 0;
    int purchasesLeft = 0;
};

struct PlayerHeroOfferData {
    int packageTier = 0;
    std::vector<Ptr<PlayerHeroPackageData>> packageData;

    Ptr<PlayerHeroPackageData> GetPackageData(int packageId) const;
};

struct PlayerScheduledOfferData {
    eScheduledOfferType scheduleType = eScheduledOfferType::Event;
    int scheduleId = 0;
    int offerDefId = 0;
    bool purchaseLimited = false;
    int purchasesLeft = 0;
    int64_t startTimeUnix = 0;
    int64_t endTimeUnix = 0;
    std::string data;   // of hero offers: a PlayerHeroOfferData as JSON
    bool showHeroEventOffer = false;
    bool showValueEventOffer = false;

    mutable Ptr<PlayerHeroOfferData> heroOfferData = nullptr;   // `data` as it was read; not sent

    Ptr<PlayerHeroOfferData> HeroOfferData() const;   // none when `data` cannot be read
    bool IsActive(int64_t nowUnix) const;             // running, and not sold out
};

struct PlayerDailyStoreItem {
    Ptr<RewardInst> reward = Ptr<RewardInst>::Make();
    eCurrencyType currencyType = eCurrencyType::SoftCurrency;
    int cost = 0;
    bool stockLimited = false;
    int stockRemaining = 0;
};

struct PlayerSkinsForSale {
    int skinDefId = 0;
};

struct PlayerDailyStoreData {
    int64_t expiresAtUnixTimestamp = 0;
    std::vector<Ptr<PlayerDailyStoreItem>> items;
    std::vector<Ptr<PlayerSkinsForSale>> skins;
};

// Rewarded advertisements. `RAC...` is the ladder of those that lead to a reward together.
struct AdData {
    int rewardIndex = 0;
    int rewardsLeft = 0;            // until the daily reset
    int64_t nextDatetimeUNIX = 0;   // the next one may be watched
    int64_t nextDayDatetimeUNIX = 0;
    int RACIndex = 0;
    int RACAdWatches = 0;   // as many as RACAdGoal: the step's reward can be collected
    int RACAdGoal = 0;
    int totalWatches = 0;
    int chestRushesLeft = 0;
    int64_t nextDayChestRushUNIX = 0;
};

struct FreeItemData {
    int rewardIndex = 0;
    std::vector<Ptr<RewardInst>> rewards;
    int totalCollected = 0;
    int64_t nextDatetimeUNIX = 0;

    bool CanGetFreeItem() const;
    std::string NextFreeItemTime() const;   // 1:05:03
};

struct PlayerVIPData {
    int shards = 0;
    std::vector<int> collectedIds;   // milestones
};

struct LimitedShopItemInst {
    int itemId = 0;
    int shopId = 0;
    int playerPurchase = 0;   // bought by this player
    int globalPurchase = 0;   // and by all

    Ptr<LimitedShopItemDef> ItemDef() const;
    Ptr<LimitedShopItemDefJunction> StoreJunctionInfo() const;   // the item as this shop has it
    glm::vec3 DisplayOffset() const;
    int GlobalMax() const;   // pieces for all players together
    int PlayerMax() const;
    int GlobalRemaining() const;
    int PlayerRemaining() const;
    bool IsSold() const { return GlobalRemaining() == 0; }
    bool IsOwned() const { return PlayerRemaining() == 0; }
    std::string ToString() const;
};

struct LimitedShopInst {
    int limitedShopDefId = 0;
    int64_t beginUnixTimestamp = 0;
    int64_t endUnixTimestamp = 0;
    std::vector<Ptr<LimitedShopItemInst>> items;

    Ptr<LimitedShopDef> ShopDef() const;
    static Ptr<LimitedShopInst> CreateFake();   // a sample, to look at the shop without a server
};

struct PurchaseResult {
    bool success = false;
    std::vector<Ptr<RewardData>> rewardData;
    std::vector<Ptr<PlayerScheduledOfferData>> scheduledOfferData;
    std::vector<Ptr<PlayerPurchaseData>> purchaseData;
    Ptr<PlayerVIPData> vipData = Ptr<PlayerVIPData>::Make();
};
