/*
 * Ties the store's purchase, advertisement, free item and limited shop messages to the record
 * system, so that their listed fields can be sent and read. The structs set the default values,
 * and the lists here choose what travels.
 */
#include "account/records/StoreServiceRecords.hpp"
#include "engine/core/Record.hpp"

// The names must be those of the struct's members, and the base must be the one that it derives
// from. A request that ends after its base, such as GetAdDataRequest, tells the server nothing
// beyond what AuthenticatedServerRequest holds.
KV_RECORD(PurchaseHardForSoftRequest, AuthenticatedServerRequest, hardCurrency)
KV_RECORD(PurchaseHardForSoftResponse, BaseServerResponse, newHardCurrency, newSoftCurrency, seasonInst)
KV_RECORD(PurchaseIAPDailyItemRequest, AuthenticatedServerRequest, slotIndex)
KV_RECORD(PurchaseIAPDailyItemResponse, BaseServerResponse, rewardData, dailyStoreData)
KV_RECORD(PurchaseIAPChestRequest, AuthenticatedServerRequest, iapChestDefId)
KV_RECORD(PurchaseIAPChestResponse, BaseServerResponse, rewardData)
KV_RECORD(PurchaseGoldItemRequest, AuthenticatedServerRequest, id)
KV_RECORD(PurchaseGoldItemResponse, BaseServerResponse, newHardCurrencyBalance, newSoftCurrencyBalance,
          seasonInst)
KV_RECORD(VipBundleCollectRequest, AuthenticatedServerRequest, idToCollect)
KV_RECORD(VipBundleCollectResponse, BaseServerResponse, rewardData, updatedData)
KV_RECORD(GetAdDataRequest, AuthenticatedServerRequest)
KV_RECORD(AdDataResponse, BaseServerResponse, ourEntry, rewardData, freeItemData)
KV_RECORD(AdDataCollectChestResponse, BaseServerResponse, ourEntry, chestRewardData)
KV_RECORD(CollectFreeItemRequest, AuthenticatedServerRequest)
KV_RECORD(CollectFreeItemResponse, BaseServerResponse, freeItemData, rewardData)
KV_RECORD(LimitedShopUpdateResponse, BaseServerResponse, validShop, shopData)
KV_RECORD(PurchaseLimitedShopItemRequest, AuthenticatedServerRequest, shopDefId, itemDefId)
KV_RECORD(PurchaseLimitedShopItemResponse, BaseServerResponse, reward, shopData)
