/*
 * Exercises chests from filling to opening. Two cases log in to a LocalServer and send JSON
 * requests, so what they compare is the server's answer; the third calls PourCrowns directly on a
 * list it builds itself and needs no server. The player taken from the login is a picture of the
 * account before the requests and does not follow them, so expected balances are worked out from
 * it.
 */
#include "account/records/ChestServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("a full chest is opened once, and what it held is in the account") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    REQUIRE(player.chests.size() == 2);
    const auto open = [&](const ChestInst& chest) {
        auto request = AskedBy<ChestOpenRequest>(player);
        request.chestId = chest.id;
        return local.Ask<ChestRewardResponse>("player/openChest", Json::Write(request));
    };
    CHECK(!open(*player.chests[1]).success);   // not full
    const ChestRewardResponse opened = open(*player.chests[0]);
    CHECK(opened.success);
    CHECK(opened.chests.size() == 1);
    CHECK(opened.newFtueStep == player.newFtueStep);

    // The same chest id a second time: an opened chest must not pay again.
    CHECK(!open(*player.chests[0]).success);

    const RewardData& reward = *opened.rewardData;
    int64_t coins = player.softCurrency;
    for (const auto& item : reward.rewards) {
        if (item->rewardType == eRewardType::SoftCurrency) coins += item->amount;
        if (item->rewardType != eRewardType::Card) continue;

        // Level 1 with a progress equal to the drawn amount fits only a card that the account had
        // not begun to collect and that came in a single reward.
        CHECK(std::any_of(reward.updatedCards.begin(), reward.updatedCards.end(), [&](auto& card) {
            return card->cardDefId == item->defId && card->level == 1 && card->progress == item->amount;
        }));
    }
    CHECK(reward.valid);
    CHECK(reward.serverSoftCurrencyBalance == coins);
    CHECK(reward.profileIcons == player.ownedProfileIconIds);
}

TEST_CASE("gems open every chest, and none when they do not suffice") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    const std::string request = Json::Write(AskedBy<OpenAllChestsRequest>(player));
    // Rounded up for each chest before adding: at half a gem per crown, gaps of 3 and 5 cost 2 + 3
    // = 5, while rounding the sum would give 4.
    int cost = 0;
    for (const auto& chest : player.chests) {
        cost +=
            int(std::ceil(float(chest->goal - chest->progress) * DefManager::chestDataFile->gemCostPerCrown));
    }
    const auto own = [&](int gems) {
        local.Dev("account 1 {\"hardCurrency\":" + std::to_string(gems) + "}");
    };
    // One gem short must change nothing: the next request, with the exact cost, still finds both
    // chests to open.
    own(cost - 1);
    CHECK(!local.Ask<OpenAllChestsResponse>("player/openAllChests", request).success);
    own(cost);
    const auto opened = local.Ask<OpenAllChestsResponse>("player/openAllChests", request);
    CHECK(opened.data.size() == 2);
    CHECK(opened.newHardCurrencyBalance == opened.data.back()->rewardData->serverHardCurrencyBalance);
    const auto repeated = local.Ask<OpenAllChestsResponse>("player/openAllChests", request);
    CHECK(repeated.success);
    CHECK(repeated.data.empty());   // there are none left
    CHECK(repeated.newHardCurrencyBalance == opened.newHardCurrencyBalance);
}

TEST_CASE("crowns fill one chest after the other") {
    struct Case {
        std::string what;
        int crowns;
        std::vector<int> progress;
    };
    const Case cases[] = {
        {"part of the first", 2, {10, 6, 0}},
        {"over to the next", 9, {10, 10, 3}},
        {"more than there is room for", 99, {10, 10, 10}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        std::vector<Ptr<ChestInst>> chests;
        // With a goal of 10 there is room for 0 + 6 + 10 crowns. Of 9, the full chest takes none,
        // the second 6 and the third 3; of 99, the remaining 83 are dropped.
        for (const int progress : {10, 4, 0}) {
            chests.push_back(Ptr<ChestInst>::Make(ChestInst{.progress = progress, .goal = 10}));
        }
        PourCrowns(chests, c.crowns);
        for (size_t i = 0; i < chests.size(); ++i) CHECK(chests[i]->progress == c.progress[i]);
    }
}
