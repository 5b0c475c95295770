/*
 * Registers the store's requests: the daily shelves, chests, gold packs and club prizes, then
 * videos and free items, then the limited shop. A handler looks up the offer by the ids or the
 * slot it was sent, settles `success` first, and changes the account only after that. Prices go
 * through Spend and prizes through GiveRewards. The limited shop keeps no stock of its own:
 * ListingFor counts it anew from the ledgers of the accounts, OnSale judges one item of that
 * listing, and TakeFromStock writes the purchase that the next listing will count.
 */
#include "server/accounts/StoreOperations.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/Rewards.hpp"
#include "server/accounts/StoreStock.hpp"

template <class Def> static Ptr<Def> Enabled(int id) {
    const auto def = KivDefinition::LookupDefinition<Def>(id);
    return def && def->enabled ? def : nullptr;
}

static Ptr<RewardData> Give(Account& account, const Ptr<RewardInst>& reward) {
    return GiveRewards(account.player, {reward}, account.Now());
}

// Gives one chest and answers what was in it rather than the chest. It takes the front of
// `chestRewards` unchecked, so GiveRewards must answer at least one entry for a chest.
static Ptr<RewardData> OpenAtOnce(Account& account, int chestDefId) {
    return Give(account, MakeReward(eRewardType::Chest, chestDefId, 1))->chestRewards.front()->rewardData;
}

static void AddShelves(Api& api) {
    api.AddForPlayer<PurchaseIAPDailyItemRequest, PurchaseIAPDailyItemResponse>(
        "store/purchaseDailyItem", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            // The answer gets the player's own record, and this relies on copies of a Ptr sharing
            // one object: the stock lowered below then shows in the answer as well. The handlers
            // for club prizes, videos and free items work the same way.
            const auto& store = response.dailyStoreData = player.dailyStoreData;
            const int slot = request.slotIndex;
            const auto item = InBounds(store->items, slot) ? store->items[size_t(slot)] : nullptr;
            // Spend stands last in the chain, so it is reached only when the slot exists, the
            // player's tier has unlocked it and stock is left. A check added after it could refuse
            // an item whose price was already taken.
            response.success = item && player.tier >= DefManager::shopDefsFile->GetUnlockTierForSlot(slot) &&
                               (!item->stockLimited || item->stockRemaining > 0) &&
                               Spend(player, item->currencyType, item->cost);
            if (!response.success) return;
            // Only a limited item counts down. FillShelves gives unlimited ones a remaining stock
            // too, which means nothing there.
            if (item->stockLimited) --item->stockRemaining;
            response.rewardData = Give(account, item->reward);
        });
    api.AddForPlayer<PurchaseIAPChestRequest, PurchaseIAPChestResponse>(
        "store/purchaseIapChest", [](Account& account, auto& request, auto& response) {
            // Both the offer and the chest it points to must be enabled. The price is that of the
            // chest definition; the offer only leads to it.
            const auto offer = Enabled<IAPChestDef>(request.iapChestDefId);
            const auto chest = offer ? Enabled<ChestDef>(offer->chestDefId) : nullptr;
            response.success = chest && Spend(account.player, chest->currencyType, chest->cost);
            if (response.success) response.rewardData = OpenAtOnce(account, chest->id);
        });
    api.AddForPlayer<PurchaseGoldItemRequest, PurchaseGoldItemResponse>(
        "store/purchaseGoldItem", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const auto pack = Enabled<IAPGoldItemDef>(request.id);
            response.success = pack && Spend(player, eCurrencyType::HardCurrency, pack->starShardCost);
            if (response.success) Give(account, MakeReward(eRewardType::SoftCurrency, -1, pack->amount));
            // Balances and season are filled in after a refusal too, so the game gets the current
            // numbers either way.
            response.newSoftCurrencyBalance = player.softCurrency;
            response.newHardCurrencyBalance = player.hardCurrency;
            response.seasonInst = player.seasonInst;
        });
    api.AddForPlayer<VipBundleCollectRequest, VipBundleCollectResponse>(
        "player/collectVipMilestone", [](Account& account, auto& request, auto& response) {
            const auto& vip = response.updatedData = account.player.vipData;
            const auto def = Enabled<VipBundleDef>(request.idToCollect);
            response.success = def && def->CanCollect(*vip);
            if (!response.success) return;
            // The id is noted before the rewards are given, and `updatedData` is the same record,
            // so the answer already lists this milestone as collected.
            vip->collectedIds.push_back(def->id);
            response.rewardData = GiveRewards(account.player, def->Rewards(), account.Now(), CLUB_PRIZE);
        });
}

static void AddPresents(Api& api) {
    api.AddForPlayer<GetAdDataRequest, AdDataResponse>(
        "rewardedAds/getRewardedAdData", [](Account& account, auto&, auto& response) {
            // Without this, a player who stays logged in past the end of the store's day would
            // still see the old day's count of videos.
            RenewVideos(account.player, account.lastSeenUnix);
            response.ourEntry = account.player.currentAdData;
            response.freeItemData = account.player.currentFreeItemData;
        });
    api.AddForPlayer<GetAdDataRequest, AdDataResponse>(
        "rewardedAds/watchedAd", [](Account& account, auto&, auto& response) {
            const RewardedAdsConfig& config = DefManager::shopDefsFile->rewardedAdsConfig;
            AdData& ads = *(response.ourEntry = account.player.currentAdData);
            response.freeItemData = account.player.currentFreeItemData;
            // Two conditions: a video is left today, and the wait after the last one is over. The
            // day is not renewed here, so a used-up count stays at 0 until RenewVideos has run
            // elsewhere.
            response.success = ads.rewardsLeft > 0 && ads.nextDatetimeUNIX <= account.lastSeenUnix;
            if (!response.success) return;
            // The step is read at the old index, which then moves on. The index may run past the
            // list, as the lookup clamps it; RenewVideos sets it back to 0 on a new day.
            const AdRewardContent step = GetValueClampedAt(config.adRewards, ads.rewardIndex++);
            const auto type = step.currency == eCurrencyType::HardCurrency ? eRewardType::HardCurrency
                                                                           : eRewardType::SoftCurrency;
            response.rewardData =
                Give(account, MakeReward(type, -1, config.GetGrowthValue(step, account.player.tier)));
            ++ads.totalWatches;
            // Stops at the goal, because collectChest asks for equality. With a goal of 5, the
            // fifth video makes 5 and a sixth leaves it at 5, so it does not count towards the
            // next chest.
            ads.RACAdWatches = std::min(ads.RACAdWatches + 1, ads.RACAdGoal);
            // The count goes down inside the condition. From 2 left it becomes 1 and the next
            // video waits for the cooldown; from 1 it becomes 0 and the next one waits for the new
            // day.
            ads.nextDatetimeUNIX = --ads.rewardsLeft > 0 ? account.lastSeenUnix + config.secondCooldown
                                                         : ads.nextDayDatetimeUNIX;
        });
    api.AddForPlayer<GetAdDataRequest, AdDataCollectChestResponse>(
        "rewardedAds/collectChest", [](Account& account, auto&, auto& response) {
            const auto& chests = DefManager::shopDefsFile->chestSequenceAds;
            AdData& ads = *(response.ourEntry = account.player.currentAdData);
            response.success = !chests.empty() && ads.RACAdWatches == ads.RACAdGoal;
            if (!response.success) return;
            response.chestRewardData =
                OpenAtOnce(account, GetValueClampedAt(chests, ads.RACIndex)->chestDefId);
            // Goes round the sequence: with 3 chests, index 2 is followed by 0. The clamped lookup
            // above also copes with an index saved when the list was longer.
            ads.RACIndex = (ads.RACIndex + 1) % int(chests.size());
            // Must come before RenewVideos, which never sets the goal below the videos already
            // watched. If 5 were still counted, a next chest that needs 3 would get a goal of 5.
            ads.RACAdWatches = 0;
            RenewVideos(account.player, account.lastSeenUnix);
        });
    api.AddForPlayer<CollectFreeItemRequest, CollectFreeItemResponse>(
        "rewardedAds/collectFreeItem", [](Account& account, auto&, auto& response) {
            FreeItemData& row = *(response.freeItemData = account.player.currentFreeItemData);
            response.success = !row.rewards.empty() && row.nextDatetimeUNIX <= account.lastSeenUnix;
            if (!response.success) return;
            response.rewardData = Give(account, row.rewards.front());
            // Taking the front and raising `rewardIndex` belong together, since FillFreeItems adds
            // the index to the row's length to find the next place. Index 4 with 3 rewards covers
            // places 4 to 6; afterwards index 5 with 2 rewards leads to place 7. Doing only one of
            // the two would repeat or skip a place.
            row.rewards.erase(row.rewards.begin());
            ++row.rewardIndex;
            ++row.totalCollected;
            CountForChallenges(account.player, eSeasonChallengeType::CollectFreeGifts, 1);
            row.nextDatetimeUNIX = account.lastSeenUnix + DefManager::shopDefsFile->freeItemTimeMins * 60;
            FillFreeItems(account.player, account.lastSeenUnix);
        });
}

// How many of an item this account bought in this opening of the shop. The ledger holds one
// opening, known by its begin time, and one entry for each purchase; entries of another opening
// count as 0.
static int BoughtBy(const Account& account, const LimitedShopInst& shop, int itemId) {
    const StoreLedger& ledger = account.store;
    return ledger.limitedShopBeginUnix == shop.beginUnixTimestamp
               ? int(std::ranges::count(ledger.limitedItems, itemId))
               : 0;
}

// None while no shop is open.
static Ptr<LimitedShopInst> ListingFor(const Account& account, AccountStore& accounts) {
    // The first enabled definition whose time includes now wins. The begin belongs to the shop and
    // the end does not, so one shop may end in the very second in which the next begins.
    for (const auto& def : KivDefinition::GetDefs<LimitedShopDef>()) {
        auto shop = Ptr<LimitedShopInst>::Make(LimitedShopInst{
            def->id, ReadDate(def->beginDate).UnixSeconds(), ReadDate(def->endDate).UnixSeconds()});
        if (!def->enabled || account.lastSeenUnix < shop->beginUnixTimestamp ||
            account.lastSeenUnix >= shop->endUnixTimestamp)
            continue;
        for (const auto& place : def->items) {
            const int id = place->shopItemDefId;
            int byAll = 0;
            // The stock is shared by all players, so purchases are added up over the accounts for
            // each item. The player's own count goes beside it, for a limit per player.
            for (const auto& any : accounts.All()) byAll += BoughtBy(*any, *shop, id);
            shop->items.push_back(Ptr<LimitedShopItemInst>::Make(
                LimitedShopItemInst{id, def->id, BoughtBy(account, *shop, id), byAll}));
        }
        return shop;
    }
    return nullptr;
}

// None unless the player may have one more of it.
static Ptr<LimitedShopItemDef> OnSale(const Account& account, const LimitedShopInst& shop, int itemId) {
    // An item that is not in the listing is refused like one that is sold out. A skin is also
    // refused when the player has it from elsewhere, which the ledger could not tell.
    const auto item = Find(shop.items, &LimitedShopItemInst::itemId, itemId);
    const auto def = item && !item->IsSold() && !item->IsOwned() ? item->ItemDef() : nullptr;
    const bool ownsSkin = def && def->reward->rewardType == eRewardType::Skin &&
                          Find(account.player.skins, &SkinInst::defId, def->reward->defId);
    return def && def->currency != eCurrencyType::None && !ownsSkin ? def : nullptr;
}

static void TakeFromStock(Account& account, const LimitedShopInst& shop, int itemId) {
    StoreLedger& ledger = account.store;
    // The exchange stores the new begin time and answers the old one. If the ledger holds items 7
    // and 7 of an earlier shop, buying 9 here empties it first and leaves just 9; otherwise the
    // old purchases would count against the new shop.
    if (std::exchange(ledger.limitedShopBeginUnix, shop.beginUnixTimestamp) != shop.beginUnixTimestamp)
        ledger.limitedItems.clear();
    ledger.limitedItems.push_back(itemId);
}

// Only items priced in real currency can be had this way. It writes the purchase to the ledger but
// gives no reward, so the caller must do that with the definition it gets.
Ptr<LimitedShopItemDef> TakeLimitedProduct(Account& account, AccountStore& accounts,
                                           const std::string& product) {
    const auto wanted =
        Find(KivDefinition::GetDefs<LimitedShopItemDef>(), &LimitedShopItemDef::packageIdentifier, product);
    const auto shop =
        wanted && wanted->currency == eCurrencyType::RealCurrency ? ListingFor(account, accounts) : nullptr;
    if (!shop || !OnSale(account, *shop, wanted->id)) return nullptr;
    TakeFromStock(account, *shop, wanted->id);
    return wanted;
}

static void AddLimitedShop(Api& api, AccountStore& accounts) {
    api.AddForPlayer<AuthenticatedServerRequest, LimitedShopUpdateResponse>(
        "store/refreshLimitedItems", [&accounts](Account& account, auto&, auto& response) {
            const auto shop = ListingFor(account, accounts);
            response.validShop = shop != nullptr;
            if (shop) response.shopData = shop;
        });
    api.AddForPlayer<PurchaseLimitedShopItemRequest, PurchaseLimitedShopItemResponse>(
        "store/purchaseLimitedItem", [&accounts](Account& account, auto& request, auto& response) {
            const auto shop = ListingFor(account, accounts);
            // The id must be that of the shop open now, so a request made from the listing of a
            // shop that has since closed buys nothing.
            const bool isOpen = shop && shop->limitedShopDefId == request.shopDefId;
            const auto def = isOpen ? OnSale(account, *shop, request.itemDefId) : nullptr;
            response.success = def && Spend(account.player, def->currency, int(def->cost));
            if (!response.success) return;
            TakeFromStock(account, *shop, def->id);
            response.reward = Give(account, def->reward);
            // Listed again after TakeFromStock, because the first listing was counted before this
            // purchase.
            response.shopData = ListingFor(account, accounts);
        });
}

// The limited shop's handlers keep a reference to `accounts`, which must therefore live as long as
// `api` may call them.
void AddStoreOperations(Api& api, AccountStore& accounts) {
    AddShelves(api);
    AddPresents(api);
    AddLimitedShop(api, accounts);
}
