#include "account/records/StoreServiceRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PurchaseHardForSoftRequest, AuthenticatedServerRequest, hardCurrency)
KV_RECORD(PurchaseHardForSoftResponse, BaseServerResponse, newHardCurrency, newSoftCurrency, seasonInst)
KV_RECORD(LimitedShopUpdateResponse, BaseServerResponse, validShop, shopData)
KV_RECORD(PurchaseLimitedShopItemRequest, AuthenticatedServerRequest, shopDefId, itemDefId)
KV_RECORD(PurchaseLimitedShopItemResponse, BaseServerResponse, reward, shopData)
