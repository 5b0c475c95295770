/*
 * Covers what time and matches do to an account between visits. The first two cases move the
 * server's clock forwards or backwards and look at what a later request or login answers. The last
 * one builds bare Account objects and calls AddMatchOutcome on them; its server serves no
 * requests, and the arena limits come from the loaded definitions, so the rows hold whatever those
 * limits are.
 */
#include "account/CrownEnergy.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("each day of a bonus is paid once, and a missed day restarts only one that counts days in a row") {
    LocalServer local;
    const PlayerClientData player = *local.LogIn().playerData;
    local.Dev(
        R"(account 1 {"dailyBonusInitiatives":[{"DBIId":0,"rewardStep":1},{"DBIId":1,"rewardStep":1}]})");
    const auto comeBackAfter = [&](int days) {
        // The clock command moves the time by a difference, so calls add up: 1 and then 2 put the
        // player three days after the start.
        local.Dev("clock " + std::to_string(days * 86400));
        local.Post("/v1.0.4/player/checkMatchResults",
                   Json::Write(AskedBy<AuthenticatedServerRequest>(player)));
    };
    // Steps count from 1, which leaves 0 free to mean that the server refused.
    const auto collectedDay = [&](int id) {
        auto request = AskedBy<CollectDailyBonusInitiativeRequest>(player);
        request.DBIId = id;
        const auto answer =
            local.Ask<CollectDailyBonusInitiativeResponse>("player/collectDBIReward", Json::Write(request));
        return answer.success ? answer.bonusData->collectedStep : 0;
    };
    // After the first round one day passes and both bonuses go on to step 2. After the second, two
    // days pass, so a day is missed: bonus 0 still goes on to step 3, while bonus 1 starts over at
    // step 1.
    for (const int day : {1, 2}) {
        CHECK(collectedDay(0) == day);
        CHECK(collectedDay(0) == 0);
        CHECK(collectedDay(1) == day);
        comeBackAfter(day);
    }
    CHECK(collectedDay(0) == 3);
    CHECK(collectedDay(1) == 1);
    CHECK(collectedDay(99) == 0);
}

TEST_CASE("a clock that was ahead holds nothing back once it is right again") {
    constexpr int HOUR = 3600, DAY = 24 * HOUR, AHEAD = 30 * DAY + HOUR;
    LocalServer local;
    const std::string guid = local.LogIn().newAccountData.guid;
    // Logging in and collecting while the clock is a month ahead leaves times in the account that
    // lie in the future once the clock is set back. The guid makes the second login reach the same
    // account.
    local.Dev("clock " + std::to_string(AHEAD));
    auto request = AskedBy<CollectFreeItemRequest>(*local.LogIn(guid).playerData);
    CHECK(local.Ask<CollectFreeItemResponse>("rewardedAds/collectFreeItem", Json::Write(request)).success);
    local.Dev("clock " + std::to_string(-AHEAD));
    const LoadPlayerResponse login = local.LogIn(guid);
    const PlayerClientData& player = *login.playerData;
    CHECK(player.lastCrownUpdateUnix <= login.serverTime);
    CHECK(player.crownEnergy == MostCrowns(player));   // a month brings no more
    // Idle crowns stop at what the chests can still take, however long the player seems to have
    // been away.
    int room = 0;
    for (const auto& chest : player.chests) room += chest->goal - chest->progress;
    CHECK(player.numIdleCrowns == room);
    // A time left over from the wrong clock would lie about 30 days ahead and break the upper
    // bound; one that had already passed would break the lower.
    for (const int64_t next :
         {player.dailyStoreData->expiresAtUnixTimestamp, player.currentAdData->nextDayDatetimeUNIX,
          player.currentFreeItemData->nextDatetimeUNIX}) {
        CHECK(next > login.serverTime);
        CHECK(next <= login.serverTime + DAY + HOUR);
    }
    CHECK(player.dailyStoreData->expiresAtUnixTimestamp % DAY == 0);   // no deals come twice on one day
}

TEST_CASE("players rise at an arena's upper limit and fall below its lower one, but never into training") {
    LocalServer local;
    const ArenaDef& second = *DefManager::arenaDefs->GetArenaForTierNumber(2);
    struct Case {
        int tier, trophies;
        bool won;
        int tierAfter;
    };
    // Limits are relative to the second arena: a win adds at least 10 trophies but fewer than 60,
    // so only the start 10 below the limit rises. A loss one trophy above the lower limit falls.
    // Tier 1 keeps its players, and a loss at 3 trophies must not go below zero.
    for (const Case c : {Case{1, second.trophyUpperLimit - 60, true, 1},
                         {1, second.trophyUpperLimit - 10, true, 2},
                         {2, second.trophyUpperLimit, false, 2},
                         {2, second.trophyLowerLimit + 1, false, 1},
                         {1, 100, false, 1},
                         {1, 3, false, 1}}) {
        CAPTURE(c.trophies);
        Account account;
        account.player.tier = c.tier;
        account.player.trophies = c.trophies;
        MatchOutcome outcome{.won = c.won, .lost = !c.won};
        // Equal trophies on both sides keep the strength of the opponent out of the result.
        outcome.opponentTrophies = c.trophies;
        AddMatchOutcome(account, outcome);
        CHECK(account.player.tier == c.tierAfter);
        CHECK(account.player.trophies >= 0);
    }
}
