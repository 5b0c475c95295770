/*
 * Turns shop actions into server requests: exchanging hard for soft currency, fetching the limited
 * shop and buying from it. Nothing is stored here; results go to the callers' callbacks.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"

// The callback only learns that the exchange succeeded; the answer itself is not passed on.
void PlayerDataMediator::ExchangeHardForSoft(int shards, Callback<> callback, Callback<> otherwise) {
    Ask<PurchaseHardForSoftResponse>(
        "player/exchangeHardForSoft", With<PurchaseHardForSoftRequest>(shards),
        [callback](auto&) { SafeInvoke(callback); }, std::move(otherwise));
}

void PlayerDataMediator::GetLimitedShopListing(Callback<Ptr<LimitedShopInst>> callback) {
    // nullptr stands for two cases, a failed request and an answer whose validShop is false, so
    // callers cannot tell them apart.
    Ask<LimitedShopUpdateResponse>(
        "store/refreshLimitedItems", Ptr<AuthenticatedServerRequest>::Make(),
        [callback](auto& answer) { SafeInvoke(callback, answer.validShop ? answer.shopData : nullptr); },
        [callback] { SafeInvoke(callback, nullptr); });
}

void PlayerDataMediator::PurchaseLimitedShopItemForVirtualCurrency(
    int shopDefId, int itemDefId, Callback<const PurchaseLimitedShopItemResponse&> callback,
    Callback<> otherwise) {
    Ask<PurchaseLimitedShopItemResponse>("store/purchaseLimitedItem",
                                         With<PurchaseLimitedShopItemRequest>(shopDefId, itemDefId),
                                         std::move(callback), std::move(otherwise));
}
