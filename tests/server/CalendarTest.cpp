/*
 * Moves the server's clock to chosen days and checks that seasons, news and the definitions handed
 * out follow it. The clock has to be moved before the login or request that depends on it. The
 * definitions are read through DefManager, which the tests share with the server, so they show
 * what the server uses on that day.
 */
#include "account/records/LoginRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/NewsDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("on any date a season runs with today's challenges, one has ended and one is coming") {
    LocalServer local;
    std::string guid;
    // Holds the season of the day before in the list. The days run forward, so the id may stay or
    // rise but not fall.
    int lastId = 0;
    for (const char* day : {"2026-01-01", "2026-01-09", "2027-06-01", "2040-02-29"}) {
        INFO(std::string(day));
        const DateTime now = ReadDate(day, 12);
        local.MoveClockTo(now);
        const LoadPlayerResponse login = local.LogIn(guid);
        // The empty guid makes an account on the first day, and the later days return to that same
        // one.
        guid = login.newAccountData.guid;
        CHECK(login.serverTime >= now.UnixSeconds());
        const auto season = DefManager::seasonsDataFile->CurrentSeason(now);
        REQUIRE(season);
        CHECK(login.playerData->seasonInst->seasonId == season->id);
        CHECK(season->id >= std::exchange(lastId, season->id));
        CHECK(season->visualSeasonNumber == std::to_string(season->id));
        CHECK(KivDefinition::LookupDefinition<SeasonDef>(season->id - 1));
        CHECK(season->nextSeasonDef);
        const std::string request = Json::Write(AskedBy<StartDailyChallengeRequest>(*login.playerData));
        CHECK(local.Ask<StartDailyChallengeResponse>("seasons/startDailyChallenge", request).success);
    }
}

TEST_CASE("the definitions that are handed out change once a page, and an old season still pays") {
    LocalServer local;
    const auto hashOn = [&](const char* day) {
        local.MoveClockTo(ReadDate(day, 12));
        return local.Ask<CheckVersionResponse>("version2.php", R"({"platform":"ios"})").staticData.at(0).hash;
    };
    // hash is what a client is told and shown is what is loaded here. Both have to stay or change
    // together.
    const std::string hash = hashOn("2026-01-09"), shown = DefManager::versionInfo.hash;
    const std::string guid = local.LogIn().newAccountData.guid;
    local.Dev(R"(account 1 {"seasonInst": {"valid": true, "seasonId": 3, "level": 2}})");
    // The page that held on 9 January still holds on 2 April and is replaced by the next noon.
    CHECK(hashOn("2026-04-02") == hash);
    CHECK(DefManager::versionInfo.hash == shown);
    CHECK(hashOn("2026-04-03") != hash);
    CHECK(DefManager::versionInfo.hash != shown);
    hashOn("2030-01-01");
    // Season 3 is long over by 2030, so the level reached in it is paid out as one unclaimed
    // reward.
    CHECK(local.LogIn(guid).playerData->unclaimedSeasonRewards.size() == 1);
}

TEST_CASE("records below the first id come once, the others each round") {
    KivDefinition::Texts texts{{"NewsDataFile", R"({"newsTemplates": [
        {"id": 1, "showTime": {"year": 2020, "month": 1, "day": 1}},
        {"id": 10, "showTime": {"year": 2020, "month": 1, "day": 25}}]})"}};
    // A round lasts 10 days and raises ids by 5, starting from id 10. Record 1 lies below that and
    // keeps its date.
    const Calendar calendar{"2020-01-01", 10, {{"NewsDataFile", "newsTemplates", 0, 10, 5}}};
    // Changes the texts themselves, so it has to run before they are loaded.
    calendar.WriteDates(texts, ReadDate("2020-01-21", 0));
    const LoadedDefinitions loaded(texts);
    std::string all;
    for (const auto& piece : DefManager::newsDataFile->newsTemplates)
        all += std::to_string(piece->id) + ':' + piece->showTime.GetDateString() + ' ';
    // 21 January is 20 days after the start, so round 2. Rounds 1 to 3 are written: 25 January
    // plus 10, 20 and 30 days, with ids 15, 20 and 25.
    CHECK(all == "1:1.1.2020 15:2.4.2020 20:2.14.2020 25:2.24.2020 ");
}
