#include "server/matches/Match.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

static MatchPlayer FirstDeck(ePlayerType type) {
    MatchPlayer player{.id = 1, .type = type, .hero = {0, 1}, .engine = {43, 1}};
    for (const int id : {5, 26, 6, 7, 41, 46}) player.deck.push_back({id, 1});
    return player;
}

TEST_CASE("two computer players end every match in time, and differently") {
    const PackedDefinitions definitions;
    int wins[2] = {}, timeLimits = 0;
    for (uint32_t seed = 1; seed <= 10; ++seed) {
        Random random(seed);
        const MatchPlayer first = FirstDeck(ePlayerType::AI);
        Match match({.arenaId = 1, .seed = seed, .players = {first, MatchPlayer::Computer(first, random)}});
        size_t most = 0;
        for (int step = 0; step < 4000 && !match.result; ++step) {
            match.Step();
            most = std::max(most, match.Field().Units().size());
        }
        REQUIRE(match.result);
        const MatchResult& result = *match.result;
        MESSAGE("seed ", seed, " winner ", result.winningTeam, " after ", result.seconds, " s, deaths ", match.Side(0).deaths, ":",
                match.Side(1).deaths, " time limit ", result.timeLimitReached, " most units ", most);
        CHECK(result.seconds > 40);
        CHECK(result.seconds <= 181);
        if (result.winningTeam >= 0) ++wins[result.winningTeam];
        timeLimits += result.timeLimitReached;
    }
    CHECK(wins[0] > 0);
    CHECK(wins[1] > 0);
    CHECK(timeLimits < 10);
}
