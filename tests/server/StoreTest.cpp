#include "account/records/PurchaseServiceRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("the store takes its prices and gives its goods, and a refusal changes nothing") {
    LocalServer local;
    const LoadPlayerResponse login = local.LogIn();
    local.Dev(R"(account 1 {"tier": 1, "highestTier": 1, "softCurrency": 100, "hardCurrency": 50})");
    const auto balances = [&] {
        PlayerClientData player;
        Json::Read(local.Dev("account 1"), player);
        return std::pair(player.softCurrency, player.hardCurrency);
    };
    struct Case {
        const char *what, *operation, *fields;
        bool succeeds;
        int coins, gems;
    };
    const Case cases[] = {
        {"coins for gems", "store/purchaseGoldItem", R"("id":0)", true, 1000, -40},
        {"too few gems", "store/purchaseGoldItem", R"("id":0)", false, 0, 0},
        {"a chest beyond the purse", "store/purchaseIapChest", R"("iapChestDefId":0)", false, 0, 0},
        {"no such chest", "store/purchaseIapChest", R"("iapChestDefId":77)", false, 0, 0},
        {"the stock of another day", "store/purchaseDailyItem", R"("slotIndex":2,"expiresAtUnixTimestamp":1)",
         false, 0, 0},
        {"a locked place", "store/purchaseDailyItem", R"("slotIndex":4)", false, 0, 0},
        {"no such place", "store/purchaseDailyItem", R"("slotIndex":-1)", false, 0, 0},
        {"a milestone ahead", "player/collectVipMilestone", R"("idToCollect":0)", false, 0, 0},
        {"gems with their bonus", "editor/verifyPurchase", R"("payload":"gems_500 a")", true, 0, 600},
        {"the same receipt", "editor/verifyPurchase", R"("payload":"gems_500 a")", true, 0, 0},
        {"the same receipt from a phone", "ios/verifyPurchase", R"("pId":1,"payload":"gems_500 a")", true, 0,
         0},
        {"the bonus comes once", "editor/verifyPurchase", R"("payload":"gems_500 b")", true, 0, 500},
        {"a bundle without its offer", "editor/verifyPurchase", R"("payload":"bundle_purse c")", false, 0, 0},
        {"a milestone reached", "player/collectVipMilestone", R"("idToCollect":0)", true, 1000, 0},
        {"that milestone again", "player/collectVipMilestone", R"("idToCollect":0)", false, 0, 0},
        {"a video", "rewardedAds/watchedAd", R"("a":0)", true, 20, 0},
        {"the next one too soon", "rewardedAds/watchedAd", R"("a":0)", false, 0, 0},
        {"a chest that is not full", "rewardedAds/collectChest", R"("a":0)", false, 0, 0},
        {"the free item", "rewardedAds/collectFreeItem", R"("a":0)", true, 0, 3},
        {"the next one too soon", "rewardedAds/collectFreeItem", R"("a":0)", false, 0, 0},
        {"a limited skin", "store/purchaseLimitedItem", R"("shopDefId":1,"itemDefId":1)", true, 0, -120},
        {"a skin that is owned", "store/purchaseLimitedItem", R"("shopDefId":1,"itemDefId":1)", false, 0, 0},
    };
    for (const Case& c : cases) {
        INFO(c.operation << ": " << c.what);
        const auto [coins, gems] = balances();
        const std::string request =
            R"({"playerId":1,"authToken":")" + login.playerData->authToken + "\"," + c.fields + "}";
        CHECK(local.Ask<BaseServerResponse>(c.operation, request).success == c.succeeds);
        CHECK(balances().first == coins + c.coins);
        CHECK(balances().second == gems + c.gems);
    }
}
