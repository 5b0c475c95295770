/*
 * Plays seasons through a local server: boosts, passes, quests, and the news that a login or a
 * match result brings. The fixture moves the clock, shapes account 1 by developer words and keeps
 * the newest login, whose id and token go into later requests. The server cases change the account
 * by such words and then ask or log in again to see the effect. The two cases on challenges call
 * the counting functions directly on accounts of their own.
 */
#include "account/records/LoginRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

// A player of the second arena on 2026-01-01, when the third season has a sale and the quest has three stages.
struct InSeason {
    // Has to stand before guid, whose initializer already logs in on this server.
    LocalServer local;
    std::string guid = local.LogIn("").newAccountData.guid;
    Ptr<PlayerClientData> player;

    InSeason() {
        local.MoveClockTo(ReadDate("2026-01-01", 0));
        // The login above has made account 1 before this word changes it; the one below brings the
        // changed state into player.
        local.Dev(R"(account 1 {"tier": 2, "highestTier": 2, "hardCurrency": 1000})");
        LogIn();
    }
    PlayerClientData& LogIn() { return *(player = local.LogIn(guid).playerData); }
    // Takes the request by value to fill in who asks; callers leave that base part as {} and give
    // only the operation's own fields.
    template <class Response, class Request> Response Ask(const char* name, Request request) {
        request.playerId = player->id;
        request.authToken = player->authToken;
        return local.Ask<Response>(name, Json::Write(request));
    }
};

TEST_CASE_FIXTURE(InSeason, "a boost costs the sale's price for the levels that are left") {
    const auto boost = [&](int seasonId) {
        return Ask<PurchaseSeasonTierBoostResponse>("seasons/purchaseTierUp",
                                                    PurchaseSeasonTierBoostRequest{{}, seasonId});
    };
    local.Dev(R"(account 1 {"seasonInst": {"valid": true, "seasonId": 3, "seasonPassId": -1, "level": 20}})");
    CHECK_FALSE(boost(2).success);
    // 2 * 30 makes 60 gems, so 1000 become 940. The refusals before and after must cost nothing,
    // which the last login confirms.
    CHECK(boost(3).newHardCurrencyBalance == 1000 - 2 * 30);
    CHECK_FALSE(boost(3).success);
    CHECK(LogIn().hardCurrency == 940);
}

TEST_CASE_FIXTURE(InSeason, "passes are bought upwards, and not for gems when they cost money") {
    const auto buy = [&](int pass) {
        return Ask<PurchaseSeasonPassForGemsResponse>("seasons/purchaseSeasonPass",
                                                      PurchaseSeasonPassForGemsRequest{{}, pass});
    };
    local.Dev("sp 1 100");
    CHECK(buy(31).seasonInst->totalSp == 125);
    // Neither 30 nor 31 leads upwards from pass 31; 32 does, so its refusal has another ground
    // than the order.
    for (const int refused : {30, 31, 32, 21}) CHECK_FALSE(buy(refused).success);

    // The clock goes back 1,728,000 seconds and later forward by as many; the pass must outlast a
    // login at either time.
    local.Dev("clock -" + std::to_string(20 * 24 * 3600));   // the clock was ahead by some weeks
    CHECK(LogIn().seasonInst->seasonPassId == 31);
    local.Dev("clock " + std::to_string(20 * 24 * 3600));
    CHECK(LogIn().seasonInst->seasonPassId == 31);
}

TEST_CASE_FIXTURE(InSeason, "a new season and what the old one left are told once") {
    local.Dev("sp 1 400");
    // 1,000,000 seconds are about eleven and a half days, enough to leave the season in which the
    // 400 points were given.
    local.Dev("clock 1000000");
    CHECK(LogIn().seasonInst->newSeason);
    REQUIRE(player->unclaimedSeasonRewards.size() == 1);
    CHECK(player->unclaimedSeasonRewards[0]->rewardData->serverSoftCurrencyBalance == player->softCurrency);
    CHECK(LogIn().seasonInst->newSeason);   // nothing shows that the last login has arrived
    CHECK(player->unclaimedSeasonRewards.size() == 1);
    // This request carries the token of the last login and so proves that its answer arrived; only
    // then is the news dropped.
    Ask<BaseServerResponse>("friends/ping", AuthenticatedServerRequest());
    CHECK_FALSE(LogIn().seasonInst->newSeason);
    CHECK(player->unclaimedSeasonRewards.empty());
}

TEST_CASE_FIXTURE(InSeason, "the first season is announced with the match that has opened it") {
    local.Dev(R"(account 1 {"tier": 1, "highestTier": 1, "trophies": 299})");
    Ask<BaseServerResponse>("friends/ping", AuthenticatedServerRequest());
    local.Dev("match 1 won 1");
    const auto results = Ask<MatchResultsResponse>("player/checkMatchResults", AuthenticatedServerRequest());
    CHECK(results.newTier == 2);
    CHECK(results.season->newSeason);
}

TEST_CASE_FIXTURE(InSeason, "a quest pays once, after its last stage") {
    const auto collect = [&] {
        return Ask<CollectQuestRewardResponse>(
                   "player/collectQuestReward",
                   CollectQuestRewardRequest{{}, player->quests.at(0)->questScheduleId})
            .success;
    };
    local.Dev("match 1 won 3");
    CHECK(LogIn().quests.at(0)->level == 2);
    CHECK_FALSE(collect());
    local.Dev("quest 1 10");
    CHECK(collect());
    CHECK_FALSE(collect());
}

TEST_CASE_FIXTURE(InSeason, "what a match counts for challenges with a condition") {
    using enum eSeasonChallengeType;
    struct Case {
        std::string_view what;
        eSeasonChallengeType type;
        int value2;
        MatchOutcome match;
        // Starting at 1 keeps the results apart: 0 is a reset, 1 means nothing counted, and more
        // is an advance.
        int progress;   // from 1
    };
    // Expected progress is 1 plus what counts. With abilities 4, 5, 4 and the condition 4, two
    // uses count, which gives 3. Of the cards 5, 5, 17 the two 5s are cheap and 17 is dear, hence
    // 3 and 2. The time limit includes its last second: 90 counts, 91 does not.
    const Case cases[] = {
        {"a streak goes on", WinStreak, 0, {.won = true}, 2},
        {"a streak breaks", WinStreak, 0, {.lost = true}, 0},
        {"a lost match is no win", Wins, 0, {.lost = true}, 1},
        {"in time", WinWithinTime, 90, {.won = true, .seconds = 90}, 2},
        {"too slow", WinWithinTime, 90, {.won = true, .seconds = 91}, 1},
        {"lost in overtime", WinOvertimeMatches, 0, {.lost = true, .reachedOvertime = true}, 1},
        {"one ability of several", UseSpecificAbility, 4, {.tally = {.usedAbilities = {4, 5, 4}}}, 3},
        {"a deck that is too dear", WinsWithManaLess, 1, {.won = true}, 1},
        {"a deck that is dear enough", WinsWithManaMore, 1, {.won = true}, 2},
        {"cheap cards", PlayManaLess, 3, {.tally = {.playedCards = {5, 5, 17}}}, 3},
        {"dear cards", PlayManaMore, 4, {.tally = {.playedCards = {5, 5, 17}}}, 2},
        {"cards of a rarity",
         PlayCardRarity,
         int(eRarityType::Legendary),
         {.tally = {.playedCards = {5, 17}}},
         2},
        {"many cards in one match", PlayCardsInGame, 3, {.tally = {.playedCards = {5, 5}}}, 1},
        {"without abilities",
         WinsWithoutUsingAbilities,
         0,
         {.won = true, .tally = {.usedAbilities = {4}}},
         1},
        {"a castle", EngineKOs, 0, {.razedCastle = true}, 2},
        {"among friends", PlayFriendlyMatches, 0, {.mode = eGameMode::DirectChallenge}, 2},
        {"a win among friends", Wins, 0, {.mode = eGameMode::DirectChallenge, .won = true}, 1},
    };
    // The definition belongs to content shared by the whole process. The loop rewrites it, so type
    // and condition are copied first and put back at the end; a REQUIRE that failed in between
    // would skip that step.
    SeasonChallengeDef& def = *DefManager::seasonsDataFile->challengeDefs.front();
    const auto usual = std::tuple(def.type, def.value2);
    for (const Case& c : cases) {
        INFO(c.what);
        def.type = c.type;
        def.value2 = c.value2;
        Account account;
        // The conditions on a deck's cost need a deck, so the fresh account borrows the teams of
        // the player logged in.
        account.player.teams = player->teams;
        account.player.teamId = player->teamId;
        const auto challenge = Ptr<SeasonChallengeInst>::Make(
            SeasonChallengeInst{.challengeDefId = def.id, .progress = 1, .goal = def.value1});
        *account.player.seasonInst = {.valid = true, .challenges = {challenge}};
        AddMatchOutcome(account, c.match);
        CHECK(challenge->progress == c.progress);
    }
    std::tie(def.type, def.value2) = usual;
}

TEST_CASE_FIXTURE(InSeason, "every challenge of the content can make progress") {
    MatchOutcome match{.won = true, .heroCardId = 0, .livesLeft = 3, .tally = {{}, {1}, 1, 1, 1, 1, 1}};
    for (int card = 0; card < 60; ++card) match.tally.playedCards.push_back(card);
    for (const auto& def : DefManager::seasonsDataFile->challengeDefs) {
        INFO(def->niceName);
        Account account;
        account.lastMatch.crowns = 1;
        // A goal of 1 in place of the definition's own lets a single count make the challenge
        // ready.
        const auto challenge =
            Ptr<SeasonChallengeInst>::Make(SeasonChallengeInst{.challengeDefId = def->id, .goal = 1});
        *account.player.seasonInst = {.valid = true, .challenges = {challenge}};
        CountForChallenges(account, match, 0);
        // Opened chests and upgraded cards are counted by kind and not from a match outcome, so
        // they need calls of their own.
        for (const auto kind : {eSeasonChallengeType::OpenChests, eSeasonChallengeType::UpgradeCards})
            CountForChallenges(account.player, kind, 1);
        CHECK(challenge->IsReady());
    }
}
