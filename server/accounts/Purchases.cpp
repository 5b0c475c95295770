/*
 * Turns receipts from the stores into goods. Each route reads its request into a PaidOrder and
 * passes it to Verify, which looks for the order in all accounts, lets the sellers try it in turn,
 * books the sale and fills the answer. The ledger is the shared memory: its order ids keep a
 * receipt from paying twice, and its latest goods let a repeated request get the same answer. A
 * seller must run before the booking, as it judges by the purchases made so far.
 */
#include "server/accounts/Purchases.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Offers.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"
#include "server/accounts/SeasonOperations.hpp"
#include "server/accounts/StoreOperations.hpp"
#include <cmath>

constexpr int VIP_SHARDS_PER_DOLLAR = 100;
constexpr size_t KEPT_GOODS = 20;   // orders

// What a receipt says, and where the game has offered it.
struct PaidOrder {
    std::string productId, orderId;
    int scheduleType = -1, scheduleId = -1;
};
// The schedule is not part of the record; it comes from the request around the receipt.
KV_RECORD(PaidOrder, void, productId, orderId)

struct Sale {
    std::vector<Ptr<RewardInst>> rewards;
    // Kept as text, such as "4.99", until Book turns it into whole dollars.
    std::string dollars;
    Ptr<RewardData> given;   // in place of the rewards, when the seller has handed them over
};

// A product that is switched off is treated like an unknown one.
template <class Def> static Ptr<Def> DefOf(const PaidOrder& order) {
    const auto def = Find(KivDefinition::GetDefs<Def>(), &Def::identifier, order.productId);
    return def && def->enabled ? def : nullptr;
}

// An offer that has just ended still counts: the player has paid while it ran.
static Ptr<PlayerScheduledOfferData> OfferOf(const Account& account, const PaidOrder& order) {
    const auto offer = FindOffer(account.player, eScheduledOfferType(order.scheduleType), order.scheduleId);
    // Only a limited offer can run out; for the others purchasesLeft means nothing.
    return offer && (!offer->purchaseLimited || offer->purchasesLeft > 0) ? offer : nullptr;
}

static std::optional<Sale> SellGems(Account& account, const PaidOrder& order) {
    const auto pack = DefOf<IAPStarShardItemDef>(order);
    if (!pack) return {};
    // The bonus comes with the first purchase of this product: a pack of 100 with a bonus of 20
    // gives 120 once and 100 from then on. Book adds the purchase only later, so the list is still
    // without it here.
    const bool isFirst = !Find(account.player.purchases, &PlayerPurchaseData::identifier, order.productId);
    return Sale{{MakeReward(eRewardType::HardCurrency, -1, pack->amount + (isFirst ? pack->bonusAmount : 0))},
                pack->logUSDAmount};
}

static std::optional<Sale> SellValueBundle(Account& account, const PaidOrder& order) {
    const auto bundle = DefOf<IAPValueBundleDef>(order);
    const auto offer = OfferOf(account, order);
    const auto def = offer ? KivDefinition::LookupDefinition<IAPOfferDef>(offer->offerDefId) : nullptr;
    // The product must be the very bundle that the offer leads to; another running offer does not
    // entitle the player to it.
    if (!bundle || !def || def->offerType != eIAPOfferType::Value || def->offerTypeDefId != bundle->id)
        return {};
    if (offer->purchaseLimited) --offer->purchasesLeft;
    return Sale{bundle->rewards, bundle->logUSDAmount};
}

static std::optional<Sale> SellHeroPackage(Account& account, const PaidOrder& order) {
    const auto package = DefOf<IAPHeroPackageDef>(order);
    const auto offer = OfferOf(account, order);
    // Only hero offers carry data, so an empty text means an offer of another kind.
    const auto hero = offer && !offer->data.empty() ? Json::Make<PlayerHeroOfferData>(offer->data) : nullptr;
    // Null when the package is not among those that were chosen for this player as the offer
    // began.
    const auto stock = package && hero ? hero->GetPackageData(package->id) : nullptr;
    // Two limits apply, one for the package and one for the whole offer, which OfferOf has
    // checked. A package limit of 0 means no limit.
    if (!stock || (package->purchaseLimit > 0 && stock->purchasesLeft < 1)) return {};
    if (package->purchaseLimit > 0) --stock->purchasesLeft;
    if (offer->purchaseLimited) --offer->purchasesLeft;
    // The counts were changed in a parsed copy, so they have to be written back or the stock would
    // never shrink.
    offer->data = Json::Write(*hero);
    return Sale{package->rewards, package->logUSDAmount};
}

static std::optional<Sale> SellSeasonPass(Account& account, const PaidOrder& order) {
    const auto pass = SeasonPassOfProduct(account.player, order.productId);
    if (!pass) return {};
    // The pass is handed over right here, so the rewards stay empty and Book gives nothing a
    // second time.
    return Sale{{}, pass->logUSDAmount, GiveSeasonPass(account, *pass)};
}

static std::optional<Sale> SellLimitedItem(Account& account, AccountStore& accounts, const PaidOrder& order) {
    const auto item = TakeLimitedProduct(account, accounts, order.productId);
    if (!item) return {};
    return Sale{{item->reward}, std::to_string(item->cost)};
}

// Each kind of product has its seller, which changes the account only when it sells.
static std::optional<Sale> Sell(Account& account, AccountStore& accounts, const PaidOrder& order) {
    // The first seller that recognises the product ends the search. The limited shop stands apart
    // only because it also needs the other accounts.
    for (const auto seller : {SellGems, SellValueBundle, SellHeroPackage, SellSeasonPass})
        if (auto sale = seller(account, order)) return sale;
    return SellLimitedItem(account, accounts, order);
}

// Without what any answer can tell anew.
static void LeaveOutAccount(RewardData& told) {
    told.profileIcons.clear();
    told.prizesInCoins.clear();
    told.quests.clear();
    told.seasonInst = Ptr<PlayerSeasonInst>::Make();
    // Chests hold reward data of their own, so the same is done at every depth.
    for (const auto& chest : told.chestRewards) LeaveOutAccount(*chest->rewardData);
}

static void Book(Account& account, const PaidOrder& order, const Sale& sale) {
    PlayerClientData& player = account.player;
    StoreLedger& ledger = account.store;
    const auto bought = Hold(player.purchases, &PlayerPurchaseData::identifier, order.productId);
    // The old count is tested, so the first date is set once and then stays.
    if (bought->purchaseCount++ == 0) bought->firstPurchaseUnixTimestamp = account.lastSeenUnix;
    bought->lastPurchaseUnixTimestamp = account.lastSeenUnix;
    // Rounded up to whole dollars: "4.99" counts as 5 and brings 500 VIP shards.
    const int dollars = int(std::ceil(std::atof(sale.dollars.c_str())));
    ledger.dollarsSpent += dollars;
    ledger.largestPurchase = std::max(ledger.largestPurchase, dollars);
    player.vipData->shards += dollars * VIP_SHARDS_PER_DOLLAR;
    // Orders and goods are added together, one each, because GoodsOf matches them by their
    // distance from the end.
    ledger.orders.push_back(order.orderId);
    ledger.goods.push_back(sale.given ? sale.given : GiveRewards(player, sale.rewards, account.Now()));
    LeaveOutAccount(*ledger.goods.back());
    // Only the goods are cut. The order ids all stay, so even an old receipt is recognised.
    if (ledger.goods.size() > KEPT_GOODS) ledger.goods.erase(ledger.goods.begin());
    // The money just spent can meet the conditions of further offers, which then begin at once and
    // are in the same answer.
    UpdateOffers(account, account.lastSeenUnix);
}

static Ptr<RewardData> GoodsOf(const StoreLedger& ledger, const std::string& orderId) {
    // Counted from the end: with 25 orders and 20 goods, the order at index 23 is 2 from the end
    // and has the goods at index 18. An unknown order gives 0, and one at index 3 gives 22, for
    // which nothing is kept.
    const size_t ago = size_t(ledger.orders.end() - std::ranges::find(ledger.orders, orderId));
    if (ago == 0 || ago > ledger.goods.size()) return nullptr;
    // Writing and reading makes a separate copy, so that renewing the answer leaves the stored
    // goods alone.
    return Json::Make<RewardData>(Json::Write(*ledger.goods[ledger.goods.size() - ago]));
}

// An order that has paid already, for whomever, is confirmed again, so that the game can close it. A successful answer
// whose result is no success says that it will never be delivered.
static void Verify(Account& account, AccountStore& accounts, const PaidOrder& order,
                   VerifyPurchaseResponse& response) {
    // Without an order id nothing could tell a repeat from a new purchase, so the response is left
    // as it was.
    if (order.orderId.empty()) return;
    const auto hasPaid = [&](const Ptr<Account>& any) { return Contains(any->store.orders, order.orderId); };
    if (std::ranges::none_of(accounts.All(), hasPaid)) {
        const auto sale = Sell(account, accounts, order);
        if (!sale) return;
        Book(account, order, *sale);
    }
    PlayerClientData& player = account.player;
    auto told = GoodsOf(account.store, order.orderId);
    // The order has paid, but its goods are no longer kept or belong to another account: the
    // answer confirms it with an empty reward.
    if (!told) told = GiveRewards(player, {}, account.Now());
    // Puts back what LeaveOutAccount removed, as it stands now.
    Renew(*told, player);
    *response.purchaseResult = {true, {told}, player.scheduledOfferData, player.purchases, player.vipData};
}

// "PRODUCT ORDER"
template <class Request> static PaidOrder ReadOrder(const Request& request) {
    const size_t gap = request.payload.find(' ');
    // A text without a gap gives an empty order, which Verify ignores.
    if (gap == std::string::npos) return {};
    return {request.payload.substr(0, gap), request.payload.substr(gap + 1), request.scheduleType,
            request.scheduleId};
}

void AddPurchaseOperations(Api& api, AccountStore& accounts, const ServerClock& clock) {
    api.AddForPlayer<EditorVerifyPurchaseRequest, VerifyPurchaseResponse>(
        "editor/verifyPurchase", [&accounts](Account& account, auto& request, auto& response) {
            // For an empty payload the id is built from the player and the number of their orders,
            // such as "7.3" for player 7 with three. It moves on only when a sale is booked.
            PaidOrder order = ReadOrder(request);
            // A game without a store has no receipt: each request is an order of its own.
            if (request.payload.empty())
                order = {request.identifier,
                         std::to_string(account.player.id) + "." +
                             std::to_string(account.store.orders.size()),
                         request.scheduleType, request.scheduleId};
            Verify(account, accounts, order, response);
        });

    // The phones send no token: the receipt speaks for them.
    const auto verifyFor = [&accounts, &clock](uint32_t playerId, const PaidOrder& order,
                                               VerifyPurchaseResponse& response) {
        const Ptr<Account> account = accounts.Find(playerId);
        response.success = account != nullptr;
        if (!account) return;
        accounts.Together([&] {
            // Must come before Verify: the booking and the offers take lastSeenUnix as the present
            // time.
            PassTime(*account, clock.UnixSeconds());
            Verify(*account, accounts, order, response);
            accounts.Save(account);
        });
    };
    // The handler copies verifyFor, since the local one is gone when this function returns.
    api.Add<AndroidVerifyPurchasePayloadRequest, VerifyPurchaseResponse>(
        "android/verifyPurchase", [verifyFor](auto& request, auto& response) {
            PaidOrder order{.scheduleType = request.scheduleType, .scheduleId = request.scheduleId};
            // Fills in the product and the order id; the schedule was set from the request just
            // before.
            Json::Read(request.json, order);
            verifyFor(request.pId, order, response);
        });
    api.Add<IOSVerifyPurchasePayloadRequest, VerifyPurchaseResponse>(
        "ios/verifyPurchase",
        [verifyFor](auto& request, auto& response) { verifyFor(request.pId, ReadOrder(request), response); });
}
