/*
 * Lists which fields of the store's records are sent, and answers questions about offers, free
 * items and limited shops. An offer is judged by its own times and count, and its nested hero
 * offer is read from JSON when first asked for. Items of a limited shop hold ids and purchase
 * counts; their limits are looked up in the definitions at each call, and what remains is the
 * limit less the count.
 */
#include "account/records/StoreRecords.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/RecordLists.hpp"
#include "core/Formatted.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "engine/core/Record.hpp"

// In the records below, void stands where a base struct would be named.
KV_ENUM(eScheduledOfferType, Event, Time)
KV_RECORD(PlayerPurchaseData, void, identifier, purchaseCount, firstPurchaseUnixTimestamp,
          lastPurchaseUnixTimestamp)
KV_RECORD(PlayerScheduledOfferData, void, scheduleType, scheduleId, offerDefId, purchaseLimited,
          purchasesLeft, startTimeUnix, endTimeUnix, data, showHeroEventOffer, showValueEventOffer)
KV_RECORD(PlayerHeroPackageData, void, packageId, purchasesLeft)
KV_RECORD(PlayerHeroOfferData, void, packageTier, packageData)
KV_RECORD(PlayerDailyStoreItem, void, reward, currencyType, cost, stockLimited, stockRemaining)
KV_RECORD(PlayerSkinsForSale, void, skinDefId)
KV_RECORD(PlayerDailyStoreData, void, expiresAtUnixTimestamp, items, skins)
KV_RECORD(AdData, void, rewardIndex, rewardsLeft, nextDatetimeUNIX, nextDayDatetimeUNIX, RACIndex,
          RACAdWatches, RACAdGoal, totalWatches, chestRushesLeft, nextDayChestRushUNIX)
KV_RECORD(FreeItemData, void, rewardIndex, rewards, totalCollected, nextDatetimeUNIX)
KV_RECORD(PlayerVIPData, void, shards, collectedIds)
KV_RECORD(LimitedShopItemInst, void, itemId, shopId, playerPurchase, globalPurchase)
KV_RECORD(LimitedShopInst, void, limitedShopDefId, beginUnixTimestamp, endUnixTimestamp, items)
KV_RECORD(PurchaseResult, void, success, rewardData, scheduledOfferData, purchaseData, vipData)

Ptr<PlayerHeroPackageData> PlayerHeroOfferData::GetPackageData(int packageId) const {
    return Find(packageData, &PlayerHeroPackageData::packageId, packageId);
}

Ptr<PlayerHeroOfferData> PlayerScheduledOfferData::HeroOfferData() const {
    // Once the text has been read, the result is kept, so a later change of data does not show
    // unless heroOfferData is cleared too. A failed read leaves it null and is tried again at the
    // next call.
    if (!heroOfferData) heroOfferData = Json::Make<PlayerHeroOfferData>(data);
    return heroOfferData;
}
bool PlayerScheduledOfferData::IsActive(int64_t nowUnix) const {
    // Both ends belong to the offer: from 100 to 200 it runs at 100 and at 200, but not at 201.
    // The count matters only when purchases are limited.
    return startTimeUnix <= nowUnix && nowUnix <= endTimeUnix && (!purchaseLimited || purchasesLeft > 0);
}

// At 0 seconds it is still too early; the answer turns to yes once the time has passed by a full
// second.
bool FreeItemData::CanGetFreeItem() const { return KivApiServer::GetSecondsUntil(nextDatetimeUNIX) <= -1; }
std::string FreeItemData::NextFreeItemTime() const {
    return ToTimeLeftString(KivApiServer::GetTimeSpanUntil(nextDatetimeUNIX));
}

Ptr<LimitedShopDef> LimitedShopInst::ShopDef() const {
    return KivDefinition::LookupDefinition<LimitedShopDef>(limitedShopDefId);
}
Ptr<LimitedShopInst> LimitedShopInst::CreateFake() {
    // The end and the purchase counts keep their default of 0. Each item gets the shop's own id,
    // which StoreJunctionInfo needs to find the shop again.
    auto shop =
        Ptr<LimitedShopInst>::Make(LimitedShopInst{.limitedShopDefId = 1, .beginUnixTimestamp = 1000000000});
    for (const int itemId : {1, 2, 4, 5})
        shop->items.push_back(
            Ptr<LimitedShopItemInst>::Make(LimitedShopItemInst{itemId, shop->limitedShopDefId}));
    return shop;
}
Ptr<LimitedShopItemDef> LimitedShopItemInst::ItemDef() const {
    return KivDefinition::LookupDefinition<LimitedShopItemDef>(itemId);
}
Ptr<LimitedShopItemDefJunction> LimitedShopItemInst::StoreJunctionInfo() const {
    // The item's place and its global limit belong to the shop's definition, so the same item can
    // differ between shops; the limit for one player comes from ItemDef.
    const auto shop = KivDefinition::LookupDefinition<LimitedShopDef>(shopId);
    return shop ? shop->ItemJunction(itemId) : nullptr;
}
Vec3 LimitedShopItemInst::DisplayOffset() const {
    const auto item = StoreJunctionInfo();
    return item ? item->displayOffset : Vec3(0);
}
int LimitedShopItemInst::GlobalMax() const {
    const auto item = StoreJunctionInfo();
    return item ? item->globalQuantityAvailable : 0;
}
int LimitedShopItemInst::PlayerMax() const {
    const auto item = ItemDef();
    return item ? item->accountMax : 0;
}
// Never below 0, even when more were bought than the limit: 10 less 12 gives 0. Without a
// definition the limit is 0, so nothing remains and IsSold is true.
int LimitedShopItemInst::GlobalRemaining() const { return std::max(0, GlobalMax() - globalPurchase); }
int LimitedShopItemInst::PlayerRemaining() const { return std::max(0, PlayerMax() - playerPurchase); }
std::string LimitedShopItemInst::ToString() const { return Formatted("Item Id={0}", itemId); }
