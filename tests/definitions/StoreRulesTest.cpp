/*
 * Checks the rules that find store records and promised rewards which could not be sold or given.
 * The first test makes single records from JSON and asks for their own list of errors, where an
 * empty list means sound. The second needs loaded chest and arena definitions, since a reward is
 * checked against them.
 */
#include "account/records/RewardRecords.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/RewardCheck.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Json.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include <doctest/doctest.h>

// Gives the check of each record type the same signature, so that the table below can hold
// different types behind one function pointer.
template <class Def> static bool IsSound(const char* json) {
    return Json::Make<Def>(json)->ErrorCheck().empty();
}

TEST_CASE("records that the store could not sell are found") {
    struct Case {
        std::string_view what;
        bool (*check)(const char* json);
        const char* json;
        bool isSound;
    };
    // Identifiers must be unique across the lists of the shop file, not just within one: "a" in
    // both packages and valueBundles is refused. A stock of -1 passes where a cost of -1 does not.
    // Weekday names must match in case. A shop may end in the second it begins, but not one second
    // before.
    const Case cases[] = {
        {"a product", IsSound<ShopDefsFile>, R"({"starShardItems": [{"enabled": true, "identifier": "a"}]})",
         true},
        {"a blank one", IsSound<ShopDefsFile>,
         R"({"starShardItems": [{"enabled": true, "identifier": " "}]})", false},
        {"one in two lists", IsSound<ShopDefsFile>,
         R"({"packages": [{"enabled": true, "identifier": "a"}], "valueBundles": [{"enabled": true, "identifier": "a"}]})",
         false},
        {"a daily item", IsSound<IAPDailyShopItemDef>,
         R"({"itemType": 1, "amount": 1, "stock": -1, "unownedModifier": 1, "cost": 1})", true},
        {"one that pays its buyer", IsSound<IAPDailyShopItemDef>,
         R"({"itemType": 1, "amount": 1, "stock": -1, "unownedModifier": 1, "cost": -1})", false},
        {"a weekday", IsSound<IAPDailyShopItemSet>, R"({"dateType": 1, "date": "Monday"})", true},
        {"in small letters", IsSound<IAPDailyShopItemSet>, R"({"dateType": 1, "date": "monday"})", false},
        {"a shop that is open for no time", IsSound<LimitedShopDef>,
         R"({"beginDate": "2026-01-01 00:00:01", "endDate": "2026-01-01 00:00:01"})", true},
        {"one that ends before it begins", IsSound<LimitedShopDef>,
         R"({"beginDate": "2026-01-01 00:00:01", "endDate": "2026-01-01 00:00:00"})", false},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        CHECK(c.check(c.json) == c.isSound);
    }
}

TEST_CASE("a chest that is promised has the tier of an arena, or none") {
    // The arena's id 7 differs from its tier 2, so the checks can tell which of the two a chest's
    // tier is compared with.
    const LoadedDefinitions definitions{{"ChestDataFile", R"({"chestDefs": [{"id": 1, "enabled": true}]})"},
                                        {"ArenaDataFile", R"({"arenas": [{"id": 7, "tierNumber": 2}]})"}};
    const auto isSound = [](int tier) {
        RewardInst chest;
        chest.rewardType = eRewardType::Chest;
        // Chest 1 exists and is enabled, which leaves the tier as the one thing that decides the
        // result.
        chest.defId = chest.amount = 1;
        chest.tier = tier;
        return RewardCheck(chest).empty();
    };
    CHECK(isSound(-1));
    CHECK(isSound(2));
    // 7 is the id of an arena but the tier of none, so it is refused, while -1 stands for no arena
    // and passes.
    CHECK_FALSE(isSound(7));
}
