/*
 * Lists the fields of the store's records for KV_ENUM and KV_RECORD: purchases, offers, daily
 * items, ads, free items, VIP and limited shops. The field names matter beyond this place, because
 * TakeAnswer picks the fields of an answer by name and type. PurchaseResult, for one, has
 * scheduledOfferData, purchaseData and vipData, which are also names in the table there, so a
 * field renamed here has to be renamed in that table too.
 */
#include "account/StoreRecords.hpp"
#include "engine/core/Record.hpp"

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
