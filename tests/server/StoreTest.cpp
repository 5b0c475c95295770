/*
 * Buys and collects in the store and compares the whole account with what each answer told.
 * Belongings are turned into named amounts; a case takes them before the request, subtracts the
 * price, adds the rewards told and expects exactly the account that the server then holds. One
 * long table runs on a single account, so its rows depend on their order. Further cases cover the
 * hero of the store's day, offers that announce themselves and the bonus of a first purchase.
 */
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/PurchaseServiceRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>
#include <map>

namespace {

// What a player has, by names such as "Card 17". Nothing is counted as 0.
using Goods = std::map<std::string, int64_t>;

// An amount that comes to 0 is erased, so 40 gems that are all spent look the same as gems never
// owned. Without that, equal accounts could be listed differently. A negative defId means a kind
// without a number.
void Add(Goods& goods, eRewardType type, int defId, int64_t amount) {
    const std::string name = std::string(NameOf(type)) + (defId < 0 ? "" : " " + std::to_string(defId));
    if ((goods[name] += amount) == 0) goods.erase(name);
}

// The map is sorted by name, so equal goods give equal text, and a failed check prints both lists.
std::string Listed(const Goods& goods) {
    std::string text;
    for (const auto& [name, amount] : goods) text += name + ": " + std::to_string(amount) + ", ";
    return text;
}

Goods GoodsOf(const PlayerClientData& player) {
    using enum eRewardType;
    Goods goods;
    Add(goods, SoftCurrency, -1, player.softCurrency);
    Add(goods, HardCurrency, -1, player.hardCurrency);
    for (const auto& card : player.cards) Add(goods, Card, card->cardDefId, card->progress);
    for (const auto& wild : player.wildcards) Add(goods, WildCardOfRarity, int(wild->rarity), wild->amount);
    for (const auto& skin : player.skins) Add(goods, Skin, skin->defId, 1);
    for (const auto& emote : player.emotes) Add(goods, Emote, emote->defId, 1);
    for (const int icon : player.ownedProfileIconIds) Add(goods, ProfileIcon, icon, 1);
    return goods;
}

// Adds what the player is shown, and checks the records that the game takes over against the account. Only the last
// chest tells the balances of the end.
void AddTold(Goods& goods, const RewardData& told, const PlayerClientData& after) {
    CHECK(told.valid);
    // With chests inside, the balances are not compared at this level; the calls for the chests do
    // so further down.
    if (told.chestRewards.empty()) {
        CHECK(told.updatedSoftCurrencyBalance == after.softCurrency);
        CHECK(told.serverSoftCurrencyBalance == after.softCurrency);
        CHECK(told.updatedHardCurrencyBalance == after.hardCurrency);
        CHECK(told.serverHardCurrencyBalance == after.hardCurrency);
    }
    // An otherwise blank player lets GoodsOf name the told records in the same way as the
    // account's.
    PlayerClientData records;
    records.cards = told.updatedCards;
    records.wildcards = told.wildcards;
    records.skins = told.skins;
    records.emotes = told.emotes;
    records.ownedProfileIconIds = told.profileIcons;
    // Told records have no field here for currency. Copying the balances keeps a reward of coins
    // or gems from looking like a missing record in the comparison below.
    records.softCurrency = after.softCurrency;
    records.hardCurrency = after.hardCurrency;
    Goods updated = GoodsOf(records), held = GoodsOf(after), shown;
    for (const auto& reward : told.rewards) {
        // A chest is no belonging itself; its contents are added by the recursion at the end.
        if (reward->rewardType == eRewardType::Chest) continue;
        Add(goods, reward->rewardType, reward->defId, reward->amount);
        Add(shown, reward->rewardType, reward->defId, reward->amount);
    }
    // Records must tell the new total and not the gain: with 10 of a card before and 4 won, the
    // record has to say 14. Only names shown at this level are compared, as the account holds much
    // that the answer need not mention.
    for (const auto& [name, amount] : shown) CHECK_MESSAGE(updated[name] == held[name], name);
    for (const auto& chest : told.chestRewards) AddTold(goods, *chest->rewardData, after);
}

// Makes a plain function for each response type from a pointer to its reward member. All of them
// have the same signature, so one field of Operation can hold any of them, and the Ptr is copied
// out before the parsed response goes.
template <class Response, Ptr<RewardData> Response::*field>
Ptr<RewardData> RewardIn(const std::string& answer) {
    return (*Json::Make<Response>(answer)).*field;
}

Ptr<RewardData> RewardOfReceipt(const std::string& answer) {
    return Json::Make<VerifyPurchaseResponse>(answer)->purchaseResult->rewardData.at(0);
}

struct Operation {
    const char* path;
    Ptr<RewardData> (*reward)(const std::string& answer);   // none: its answer has balances only
};
// These stand before CASES, whose rows copy them during the same initialization.
const Operation COINS{"store/purchaseGoldItem", nullptr},
    DAILY{"store/purchaseDailyItem",
          RewardIn<PurchaseIAPDailyItemResponse, &PurchaseIAPDailyItemResponse::rewardData>},
    CHEST{"store/purchaseIapChest",
          RewardIn<PurchaseIAPChestResponse, &PurchaseIAPChestResponse::rewardData>},
    OUTFIT{"store/purchaseDailySkin",
           RewardIn<PurchaseDailySkinResponse, &PurchaseDailySkinResponse::rewardData>},
    LIMITED{"store/purchaseLimitedItem",
            RewardIn<PurchaseLimitedShopItemResponse, &PurchaseLimitedShopItemResponse::reward>},
    CLUB{"player/collectVipMilestone",
         RewardIn<VipBundleCollectResponse, &VipBundleCollectResponse::rewardData>},
    FOLLOW{"player/followSocial", RewardIn<SocialFollowResponse, &SocialFollowResponse::reward>},
    VIDEO{"rewardedAds/watchedAd", RewardIn<AdDataResponse, &AdDataResponse::rewardData>},
    VIDEO_CHEST{"rewardedAds/collectChest",
                RewardIn<AdDataCollectChestResponse, &AdDataCollectChestResponse::chestRewardData>},
    FREE_ITEM{"rewardedAds/collectFreeItem",
              RewardIn<CollectFreeItemResponse, &CollectFreeItemResponse::rewardData>},
    RECEIPT{"editor/verifyPurchase", RewardOfReceipt}, PHONE_RECEIPT{"ios/verifyPurchase", RewardOfReceipt};

// The last two succeed and change nothing; only receipts end so.
enum class eOutcome { Gives, Refused, ToldAgain, PaidBack };

// One row is one request. Its fields are the inside of a JSON object without braces, or empty
// where the operation needs nothing but the player.
struct Case {
    const char* what;
    Operation operation;
    const char* fields;
    eOutcome outcome;
    // What the account loses apart from the rewards. A negative number is a gain: -1000 brings
    // 1000 coins where the answer tells balances only.
    int coinsPaid = 0, gemsPaid = 0;
    // Carried out before the account is measured, so its own effect is no part of the comparison.
    // Clock words add up: the free item is refused after 14000 seconds and given after 401 more,
    // which makes 14401.
    const char* before = nullptr;   // words for the server
};

using enum eOutcome;
constexpr const char* RICH = R"(account 1 {"softCurrency": 9000, "hardCurrency": 2000})";
// Each row finds the account as the rows above left it. From 100 coins and 50 gems the first
// purchase leaves 1100 and 10, so the same pack for 40 gems is refused next. Likewise the first
// club milestone is refused until a receipt has been accepted. A row that is moved, added or
// removed can change the outcome of later ones.
const Case CASES[] = {
    {"coins for gems", COINS, R"("id":0)", Gives, -1000, 40},
    {"too few gems", COINS, R"("id":0)", Refused},
    {"no such pack", COINS, R"("id":9)", Refused},
    {"a chest beyond the purse", CHEST, R"("iapChestDefId":0)", Refused},
    {"a chest", CHEST, R"("iapChestDefId":0)", Gives, 0, 120, RICH},
    {"no such chest", CHEST, R"("iapChestDefId":77)", Refused},

    {"the day's present", DAILY, R"("slotIndex":0)", Gives},
    {"that present again", DAILY, R"("slotIndex":0)", Refused},
    {"a locked place", DAILY, R"("slotIndex":4)", Refused},
    {"no such place", DAILY, R"("slotIndex":-1)", Refused},
    {"cards for coins", DAILY, R"("slotIndex":0)", Gives, 70, 0,
     R"(account 1 {"dailyStoreData": {"expiresAtUnixTimestamp": 4000000000, "skins": [{"skinDefId": 1}, {"skinDefId": 2}], "items": [
         {"reward": {"rewardType": 7, "defId": 11, "amount": 4}, "cost": 70, "stockLimited": true, "stockRemaining": 1}]}})"},
    {"sold out", DAILY, R"("slotIndex":0)", Refused},
    {"no such outfit", OUTFIT, R"("slotIndex":2)", Refused},
    {"an outfit", OUTFIT, R"("slotIndex":0)", Gives, 0, 80},
    {"an outfit and its hero's card", OUTFIT, R"("slotIndex":1,"purchaseCard":true)", Gives, 0, 150 + 200},
    {"that outfit again", OUTFIT, R"("slotIndex":0)", Refused},

    {"a milestone ahead", CLUB, R"("idToCollect":0)", Refused},
    {"gems with their bonus", RECEIPT, R"("payload":"gems_500 a")", Gives},
    {"the same receipt", RECEIPT, R"("payload":"gems_500 a")", ToldAgain},
    {"the same receipt from a phone", PHONE_RECEIPT, R"("pId":1,"payload":"gems_500 a")", ToldAgain},
    {"a bundle without its offer", RECEIPT, R"("payload":"bundle_purse c")", PaidBack},
    {"coins and emotes", CLUB, R"("idToCollect":0)", Gives},
    {"that milestone again", CLUB, R"("idToCollect":0)", Refused},
    {"a chest and gems", CLUB, R"("idToCollect":1)", Gives},
    {"1000 of 500 points", CLUB, R"("idToCollect":2)", Refused},
    {"ten dollars in all bring an offer", RECEIPT, R"("payload":"gems_500 b")", Gives},
    {"a bundle", RECEIPT, R"("payload":"bundle_thanks d","scheduleType":0,"scheduleId":0)", Gives},
    {"beyond its limit", RECEIPT, R"("payload":"bundle_thanks e","scheduleType":0,"scheduleId":0)", PaidBack},

    {"a network", FOLLOW, R"("socialPlatformId":2)", Gives},
    {"that network again", FOLLOW, R"("socialPlatformId":2)", Refused},
    {"no such network", FOLLOW, R"("socialPlatformId":0)", Refused},

    {"a video", VIDEO, "", Gives},
    {"the next one too soon", VIDEO, "", Refused},
    {"a chest that is not full", VIDEO_CHEST, "", Refused},
    {"the day's last video fills it", VIDEO, "", Gives, 0, 0,
     R"(account 1 {"currentAdData": {"rewardIndex": 13, "rewardsLeft": 1, "RACAdWatches": 9, "nextDatetimeUNIX": 0, "nextDayDatetimeUNIX": 0}})"},
    {"one more", VIDEO, "", Refused, 0, 0, "clock 60"},
    {"the full chest", VIDEO_CHEST, "", Gives},
    {"that chest again", VIDEO_CHEST, "", Refused},
    {"free gems", FREE_ITEM, "", Gives},
    {"the next item too soon", FREE_ITEM, "", Refused, 0, 0, "clock 14000"},
    {"free cards", FREE_ITEM, "", Gives, 0, 0, "clock 401"},
    {"a free chest", FREE_ITEM, "", Gives, 0, 0, "clock 14401"},

    {"a limited outfit", LIMITED, R"("shopDefId":1,"itemDefId":1)", Gives, 0, 60},
    {"an outfit that is owned", LIMITED, R"("shopDefId":1,"itemDefId":1)", Refused},
    {"limited cards", LIMITED, R"("shopDefId":1,"itemDefId":4)", Gives, 3000},
    {"more than one player may have", LIMITED, R"("shopDefId":1,"itemDefId":4)", Refused},
    {"a limited chest", LIMITED, R"("shopDefId":1,"itemDefId":2)", Gives, 0, 250},
    {"coins for what costs money", LIMITED, R"("shopDefId":1,"itemDefId":5)", Refused},
    {"limited wildcards for money", RECEIPT, R"("payload":"limited_wildcards f")", Gives},
    {"a second time", RECEIPT, R"("payload":"limited_wildcards g")", Gives},
    {"a third time", RECEIPT, R"("payload":"limited_wildcards h")", Gives},
    {"one more than a player may have", RECEIPT, R"("payload":"limited_wildcards i")", PaidBack},
    {"not in this shop", LIMITED, R"("shopDefId":1,"itemDefId":3)", Refused},
    {"another shop", LIMITED, R"("shopDefId":2,"itemDefId":2)", Refused},
};

}   // namespace

TEST_CASE("the account changes by the store's price and by exactly what its answer says") {
    LocalServer local;
    local.MoveClockTo(ReadDate("2025-10-18", 0));   // in the first limited shop
    const std::string token = local.LogIn().playerData->authToken;
    const auto account = [&] { return Json::Make<PlayerClientData>(local.Dev("account 1")); };
    local.Dev(R"(account 1 {"tier": 1, "highestTier": 1, "softCurrency": 100, "hardCurrency": 50})");
    // The closing quote of the token takes a comma only if fields follow, so both forms are valid
    // JSON.
    const auto ask = [&](const char* path, const char* fields) {
        return local.Post(std::string("/v1.0.4/") + path,
                          R"({"playerId":1,"authToken":")" + token + (*fields ? "\"," : "\"") + fields + "}");
    };
    for (const Case& c : CASES) {
        INFO(std::string(c.operation.path) << ": " << std::string(c.what));
        if (c.before) local.Dev(c.before);
        Goods expected = GoodsOf(*account());
        const std::string answer = ask(c.operation.path, c.fields);
        const auto after = account();
        // Stops the whole case on failure, since the later rows build on what this request should
        // have done.
        REQUIRE(Json::Make<BaseServerResponse>(answer)->success == (c.outcome != Refused));
        // Both outcomes count as answered requests; only the inner result tells a receipt already
        // honoured from a purchase to be paid back.
        if (c.outcome == ToldAgain || c.outcome == PaidBack)
            CHECK(Json::Make<VerifyPurchaseResponse>(answer)->purchaseResult->success ==
                  (c.outcome == ToldAgain));
        Add(expected, eRewardType::SoftCurrency, -1, -c.coinsPaid);
        Add(expected, eRewardType::HardCurrency, -1, -c.gemsPaid);
        if (c.outcome == Gives && c.operation.reward) {
            const auto told = c.operation.reward(answer);
            CHECK(!told->rewards.empty());
            AddTold(expected, *told, *after);
        } else if (c.outcome == Gives) {
            const auto balances = Json::Make<PurchaseGoldItemResponse>(answer);
            CHECK(balances->newSoftCurrencyBalance == after->softCurrency);
            CHECK(balances->newHardCurrencyBalance == after->hardCurrency);
        }
        // Compares everything, so a refused request that took gems or gave goods fails here as
        // well. For these rows, and for repeated receipts, nothing was added to what was measured
        // before.
        CHECK(Listed(GoodsOf(*after)) == Listed(expected));
    }
    const auto kept = account();
    local.Restart();
    // The receipt was honoured before the restart, so the goods must stay as they were.
    ask(RECEIPT.path, R"("payload":"gems_500 a")");   // again
    CHECK(Listed(GoodsOf(*account())) == Listed(GoodsOf(*kept)));
}

TEST_CASE(
    "the store's day has a hero when its line-up says so, who costs more for a player without that hero") {
    LocalServer local;
    local.MoveClockTo(ReadDate("2026-01-05", 0));   // a Monday
    const std::string guid = local.LogIn().newAccountData.guid;
    for (const int cost : {100, 150}) {
        const auto last = local.LogIn(guid).playerData->dailyStoreData->items.back();
        REQUIRE(last->reward->rewardType == eRewardType::Card);
        CHECK(KivDefinition::LookupDefinition<CardDef>(last->reward->defId)->IsHeroCard());
        CHECK(last->cost == cost);
        // Takes the hero's card away and lets the store's day run out, so that the next login gets
        // new items. The first round thus sees 100 with the hero, the second 150 without.
        local.Dev(R"(account 1 {"cards": [], "dailyStoreData": {"expiresAtUnixTimestamp": 0}})");
    }
}

TEST_CASE("an offer that begins by itself is announced until the game has heard of it") {
    LocalServer local;
    const std::string guid = local.LogIn().newAccountData.guid;
    IAPEventOfferDef& offer = *KivDefinition::GetDefs<IAPEventOfferDef>().front();
    const int hero = DefManager::globalGameDefs->startingRuvududoCardDefId;
    // The definition is shared by the process, so its conditions are kept here and put back at the
    // end. In their place comes a single one that a match played with the starting hero fulfils.
    const auto conditions = std::exchange(
        offer.visibleConditions,
        {{.visibleStat = eIAPOfferVisibilityStatType::CardUsage, .compareValue = 1, .cardDefId = hero}});
    const auto isAnnounced = [](const auto& offers) {
        // The member pointer serves as the test itself: any_of calls it on each offer through
        // std::invoke.
        return std::ranges::any_of(offers, &PlayerScheduledOfferData::showValueEventOffer);
    };
    // The ping uses the token of the given login and so confirms that its answer was received;
    // match results asked for afterwards announce only what that login had not told.
    const auto resultsAnnounce = [&](const PlayerClientData& player) {
        const std::string request = Json::Write(AskedBy<AuthenticatedServerRequest>(player));
        local.Post("/v1.0.4/friends/ping", request);
        return isAnnounced(
            local.Ask<MatchResultsResponse>("player/checkMatchResults", request).scheduledOfferData);
    };
    local.Dev(R"(account 1 {"tier": 1, "highestTier": 1})");
    CHECK_FALSE(isAnnounced(local.LogIn(guid).playerData->scheduledOfferData));
    local.Dev("match 1 won 1");
    CHECK(isAnnounced(local.LogIn(guid).playerData->scheduledOfferData));
    offer.visibleConditions.clear();
    const PlayerClientData player = *local.LogIn(guid).playerData;   // the first answer was lost
    CHECK(isAnnounced(player.scheduledOfferData));
    CHECK_FALSE(resultsAnnounce(player));

    const PlayerClientData other = *local.LogIn().playerData;
    // The tier changes only after this player's login, so the match results are the first answer
    // that can announce the offer. The next ping confirms them, and the announcement ends.
    local.Dev(R"(account 2 {"tier": 1, "highestTier": 1})");
    CHECK(resultsAnnounce(other));
    CHECK_FALSE(resultsAnnounce(other));
    offer.visibleConditions = conditions;
}

TEST_CASE("the bonus of a pack of gems comes with its first purchase only") {
    LocalServer local;
    auto request = AskedBy<EditorVerifyPurchaseRequest>(*local.LogIn().playerData);
    // The first answer may have got lost.
    for (const auto& [receipt, gems] :
         {std::pair("gems_500 a", 600), {"gems_500 b", 500}, {"gems_500 a", 600}}) {
        // The first word is the product, the second tells receipts apart. Receipt a brings 500 and
        // a bonus of 100, b only 500. Sending a again repeats the 600 in the answer without paying
        // them a second time.
        request.payload = receipt;
        const std::string answer = local.Post("/v1.0.4/editor/verifyPurchase", Json::Write(request));
        CHECK(RewardOfReceipt(answer)->rewards.at(0)->amount == gems);
    }
    // Who has no store sends no receipt, and may buy twice.
    request.payload.clear();
    request.identifier = "gems_500";
    // The receipts brought 600 and 500 gems, so with the 50 from before the account had 1150. Two
    // purchases of 500 each without a bonus make 1650 and 2150; had the repeated receipt paid
    // again, both would be 600 higher.
    for (const int gems : {1650, 2150}) {
        const auto bought = local.Ask<VerifyPurchaseResponse>("editor/verifyPurchase", Json::Write(request));
        CHECK(bought.purchaseResult->success);
        CHECK(bought.purchaseResult->rewardData.at(0)->serverHardCurrencyBalance == gems);
    }
}
