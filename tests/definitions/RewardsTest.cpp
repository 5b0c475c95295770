/*
 * Checks how reward amounts grow with the player's arena tier and how the days of a bonus are
 * gathered. Advertisements and quests are built in memory and asked for their amounts at a given
 * tier. The bonus goes through loaded definition files instead, because its rewards are separate
 * records tied to it by id.
 */
#include "account/records/RewardRecords.hpp"
#include "definitions/DailyBonusDef.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include <doctest/doctest.h>

TEST_CASE("rewards grow with the player's arena") {
    struct Advertisement {
        std::string_view what;
        eCurrencyType currency;
        int amount, tier, cap, paid;
    };
    // Tier 1 is the base: tier 3 gives 100 + 2 * 10 = 120, and tier 0 gives 100 - 10 = 90. A cap
    // of 100 cuts the 120 back to 100. The cap is for soft currency, so 20 of hard currency stays
    // 20 under a cap of 0.
    const Advertisement advertisements[] = {
        // 10 more for each tier
        {"two tiers up", eCurrencyType::SoftCurrency, 100, 3, 200, 120},
        {"with a limit", eCurrencyType::SoftCurrency, 100, 3, 100, 100},
        {"the first matches", eCurrencyType::SoftCurrency, 100, 0, 200, 90},
        {"does not grow", eCurrencyType::HardCurrency, 20, 3, 0, 20},
        {"no money", eCurrencyType::RealCurrency, 20, 3, 200, 0},
    };
    for (const Advertisement& a : advertisements) {
        INFO(a.what);
        RewardedAdsConfig config;
        config.softCap = a.cap;
        CHECK(config.GetGrowthValue({a.currency, a.amount}, a.tier) == a.paid);
    }

    QuestTemplateDef quest;
    for (const int growth : {5, 0, 5}) {
        quest.rewards.push_back(Ptr<QuestRewardDef>::Make());
        quest.rewards.back()->value = 10;
        quest.rewards.back()->growth = growth;
        quest.rewards.back()->rewardType = eRewardType::SoftCurrency;
    }
    // Init leaves a reward of type None out, so two of the three remain.
    quest.rewards.back()->rewardType = eRewardType::None;
    quest.Init();
    REQUIRE(quest.Rewards().size() == 2);
    // Growth also starts from tier 1 here: 10 + 2 * 5 = 20, while a growth of 0 keeps the 10.
    CHECK(quest.Rewards()[0]->RewardAt(3)->amount == 20);
    CHECK(quest.Rewards()[1]->RewardAt(3)->amount == 10);
}

TEST_CASE("the days of a bonus come in their order, whatever the file's") {
    // The rewards stand in the order of days 3, 1, 2, 2. The one with amount 99 belongs to
    // initiative 5 and must not show up among those of 4.
    const LoadedDefinitions loaded{
        {"DailyBonusInitiativeDataFile", R"({"dailyBonusInitiativeDefs": [{"id": 4}],
        "dailyBonusRewardDefs": [{"id": 1, "dailyBonusIncentiveDefId": 4, "day": 3, "reward": {"amount": 30}},
                                 {"id": 2, "dailyBonusIncentiveDefId": 4, "day": 1, "reward": {"amount": 10}},
                                 {"id": 3, "dailyBonusIncentiveDefId": 5, "day": 2, "reward": {"amount": 99}},
                                 {"id": 4, "dailyBonusIncentiveDefId": 4, "day": 2, "reward": {"amount": 20}}]})"}};
    std::vector<int> amounts;
    for (const auto& reward : KivDefinition::LookupDefinition<DailyBonusInitiativeDef>(4)->RewardInsts())
        amounts.push_back(reward->amount);
    CHECK(amounts == std::vector{10, 20, 30});
}
