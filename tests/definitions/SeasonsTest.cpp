/*
 * Checks the season definitions: which season is on at a given moment, what it sells, which steps
 * its page plays, how challenges are worded and which repeated ids are reported. The calendar and
 * sales tests load the same JSON text and ask the data file about fixed dates. The replay test
 * compares two player records, and the challenge test needs texts but no definition file.
 */
#include "content/KivLoc.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "screens/seasons/SeasonReplay.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include <doctest/doctest.h>

// Seasons start and end at the hour in seasonTime, so season 1 runs from March 1 at 15:00 to March
// 29 at 15:00. The records are out of order on purpose for the checks: season 2 comes first, and
// the passes do not follow their sortOrder.
static const KivDefinition::Texts SEASONS{{"SeasonsDataFile", R"({"seasonTime": "15:00:00",
    "seasonDefs": [{"id": 2, "startDate": "2019-04-01", "endDate": "2019-04-29"},
                   {"id": 1, "startDate": "2019-03-01", "endDate": "2019-03-29"}],
    "seasonPassDefs": [{"id": 1, "enabled": true, "seasonId": 1, "sortOrder": 3},
                       {"id": 2, "enabled": true, "seasonId": 1, "sortOrder": 1},
                       {"id": 3, "enabled": true, "seasonId": 1, "sortOrder": 2},
                       {"id": 4, "enabled": true, "seasonId": 1, "sortOrder": 1},
                       {"id": 5, "seasonId": 1, "sortOrder": 0}],
    "seasonSaleDefs": [{"id": 1, "enabled": true, "seasonId": 1, "startDate": "2019-03-04", "startHour": 9,
                        "durationMinutes": 90, "itemType": 1}]})"}};

TEST_CASE("the calendar of seasons") {
    const LoadedDefinitions loaded(SEASONS);
    const SeasonsDataFile& seasons = *DefManager::seasonsDataFile;
    // Turns a missing season into 0, which is what 0 means in the current and next columns.
    const auto id = [](const auto& season) { return season ? season->id : 0; };
    struct Case {
        const char *what, *now;
        int current, next, week, untilDaily, untilWeekly;   // the last three of season 1
    };
    // Days and weeks turn at 15:00. On March 9 at 16:00 the next day is 23 hours off, 82800
    // seconds, and week 3 starts on March 15 at 15:00, 514800 seconds away. Two days early, the
    // weekly count runs to the end of week 1: 2 + 7 days are 777600 seconds. In the fourth week no
    // further week follows within the season, so the count is 0. The end second still belongs to
    // the season, but its daily count is already -1.
    const Case cases[] = {
        {"two days early", "2019-02-27 15:00:00", 0, 1, 1, 86400, 777600},
        {"the first second", "2019-03-01 15:00:00", 1, 2, 1, 86400, 604800},
        {"in the second week", "2019-03-09 16:00:00", 1, 2, 2, 82800, 514800},
        {"the last week", "2019-03-27 00:00:00", 1, 2, 4, 54000, 0},
        {"the last second", "2019-03-29 15:00:00", 1, 2, 5, -1, 0},
        {"between two", "2019-03-30 00:00:00", 0, 2, 5, -1, 0},
        {"after all", "2019-04-30 00:00:00", 0, 0, 9, -1, 0},
    };
    for (const Case& c : cases) {
        INFO(std::string(c.what));
        const DateTime now = ReadDate(c.now);
        CHECK(id(seasons.CurrentSeason(now)) == c.current);
        CHECK(id(seasons.NextSeason(now)) == c.next);
        const auto season = KivDefinition::LookupDefinition<SeasonDef>(1);
        CHECK(season->CurrentWeekNumber(now) == c.week);
        CHECK(season->TimeUntilNextDailyChallenge(now) == c.untilDaily);
        CHECK(season->TimeUntilNextWeeklyChallenges(now) == c.untilWeekly);
    }
    // Season 2 comes before season 1 in the file, so this link cannot come from the order of the
    // records.
    CHECK(KivDefinition::LookupDefinition<SeasonDef>(1)->nextSeasonDef->id == 2);
}

TEST_CASE("what a season sells") {
    const LoadedDefinitions loaded(SEASONS);
    const SeasonsDataFile& seasons = *DefManager::seasonsDataFile;
    std::vector<int> passes;
    for (const auto& pass : seasons.GetAvailableSeasonPasses(1)) passes.push_back(pass->id);
    // Passes 2 and 4 share sortOrder 1 and keep the order of the file, then comes 3 with sortOrder
    // 2. Pass 5 is not enabled and is absent despite its lowest sortOrder. Pass 1, with the
    // highest, is not in the list either.
    CHECK(passes == std::vector{2, 4, 3});

    // The sale starts at 9:00 and lasts 90 minutes, so 10:30:00 is its last second and 10:30:01 is
    // too late.
    const DateTime last = ReadDate("2019-03-04 10:30:00");
    CHECK(seasons.HasASale(1, eSeasonSaleType::TierUp, last));
    CHECK_FALSE(seasons.HasASale(1, eSeasonSaleType::Chest, last));
    CHECK_FALSE(seasons.HasASale(1, eSeasonSaleType::TierUp, last + TimeSpan::FromSeconds(1)));
    // An enabled sale without a season, a start or an item type makes the loading itself throw.
    // Keep this last, as it loads over the definitions that the checks above read.
    CHECK_THROWS(LoadJSONDefs({{"SeasonsDataFile", R"({"seasonSaleDefs": [{"id": 1, "enabled": true}]})"}}));
}

TEST_CASE("the season's page plays what has changed, bar by bar") {
    const LoadedDefinitions loaded({{"SeasonsDataFile", R"({"seasonTime": "15:00:00",
        "seasonDefs": [{"id": 1, "startDate": "2019-03-01", "endDate": "2019-03-29", "overdriveBasicSpRequired": 500,
                        "premiumRewards": [{"spRequired": 400}, {"spRequired": 600}]}],
        "levelDefs": [{"level": 1, "spRequired": 60}, {"level": 2, "spRequired": 80}]})"}});
    const PlayerSeasonInst shown{.valid = true, .seasonId = 1, .sp = 10};
    PlayerSeasonInst now = shown;
    CHECK(StepsBetween(shown, now).empty());
    now.level = 2;
    now.sp = 0;
    now.overdriveBasicSP = 7;
    now.overdrivePremLevel = 3;
    using enum eSeasonTrack;
    // A filled bar gives a step with the level reached and the full requirement, here 60 and then
    // 80. A bar that is only partly filled gives its current level and points, as with 0 and 7.
    // Basic ends on 0 points, so no partial step follows. The premium track has two requirements
    // for three levels, and the last one, 600, is used again for level 3.
    CHECK(StepsBetween(shown, now) == std::vector<SeasonStep>{{Basic, 1, 60, true},
                                                              {Basic, 2, 80, true},
                                                              {OverdriveBasic, 0, 7},
                                                              {OverdrivePremium, 1, 400, true},
                                                              {OverdrivePremium, 2, 600, true},
                                                              {OverdrivePremium, 3, 600, true}});
}

TEST_CASE("a challenge says what it wants") {
    KivLoc::SetLocalizationFilesFromServer(
        {{eKivLocLanguage::English,
          "token;text\nname;{VALUE2} days\ndesc;{VALUE1} of {VALUE2}\nui_rarity_2;Epic\n"}});
    struct Case {
        eSeasonChallengeType type;
        int value2;
        const char *name, *desc;
    };
    // Which placeholders are filled depends on the type, and one that is not filled stays in the
    // text as it is. For PlayCardRarity, value2 picks the token ui_rarity_2, and -1 has no such
    // name and reads NULL. No arena 99 is loaded, which gives DEF NULL.
    const Case cases[] = {
        {eSeasonChallengeType::WinsWithManaLess, 4, "{VALUE2} days", "3 of 4"},
        {eSeasonChallengeType::PlayCardRarity, 2, "Epic days", "3 of Epic"},
        {eSeasonChallengeType::PlayCardRarity, -1, "NULL days", "3 of NULL"},
        {eSeasonChallengeType::PlayCardsFromArena, 99, "{VALUE2} days", "3 of DEF NULL"},
        {eSeasonChallengeType::PlayCard, 1, "{VALUE2} days", "3 of {VALUE2}"},
    };
    for (const Case& c : cases) {
        SeasonChallengeDef challenge;
        challenge.type = c.type;
        challenge.nameToken = "name";
        challenge.descToken = "desc";
        challenge.value1 = 3;
        challenge.value2 = c.value2;
        CHECK(challenge.Name() == c.name);
        CHECK(challenge.Desc() == c.desc);
    }
}

TEST_CASE("repeated ids in the file of seasons are problems") {
    for (const std::string list : {"rewardSchemaDefs", "challengeSchemaDefs"}) {
        const LoadedDefinitions loaded(
            KivDefinition::Texts{{"SeasonsDataFile", "{\"" + list + R"(": [{"id": 7}, {"id": 7}]})"}});
        // Two records with the same id give one message, not one for each record. Unlike the
        // incomplete sale above, they do not stop the file from loading.
        CHECK(std::ranges::count(DefManager::seasonsDataFile->ErrorCheck(), list + " has the id 7 twice") ==
              1);
    }
}
