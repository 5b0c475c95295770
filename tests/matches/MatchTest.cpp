/*
 * Plays whole matches in memory, without a network or a screen, and checks their results, fights,
 * cards, levels and emotes. A match moves on only through Step, so a case sets up two players,
 * gives input such as UseCard or Change between steps, and reads the sides and the field after the
 * steps that follow. Run, PlayOut and Begin are the usual ways to step. Cases that play a match
 * keep a PackedDefinitions alive from before the match is made until their end.
 */
#include "server/matches/Match.hpp"
#include "definitions/SpellDef.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/matches/MatchStaging.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include <doctest/doctest.h>

// Each pair is a card id and its level, so everything starts at level 1. Cases rely on this plain
// start: hero card 0, no trophies set and no emotes, with the fields under test changed
// afterwards.
static MatchPlayer FirstDeck(ePlayerType type) {
    MatchPlayer player{.id = 1, .type = type, .hero = {0, 1}, .engine = {43, 1}, .tier = 1};
    for (const int id : {5, 26, 6, 7, 41, 46}) player.deck.push_back({id, 1});
    return player;
}

// Two computer players with cards of all arenas up to that one.
static MatchSetup ComputerMatch(uint32_t seed, int tier) {
    // Both computers draw from this one generator. Values in braces are evaluated from left to
    // right, so the first player draws before the second and a seed gives the same pair again.
    Random random(seed);
    MatchPlayer first = FirstDeck(ePlayerType::AI);
    first.tier = tier;
    return {.arenaId = 1,
            .seed = seed,
            .players = {MatchPlayer::Computer(first, {}, random), MatchPlayer::Computer(first, {}, random)}};
}

// The number of steps is rounded down, and 0 seconds makes no step at all. The cases with a pause
// of 0 need that, to put several changes before the same step.
static void Run(Match& match, float seconds) {
    for (int step = 0; step < int(seconds * Match::STEPS_PER_SECOND); ++step) match.Step();
}

// Stops at the first result or after 4000 steps, whichever comes first, so the result can still be
// empty afterwards. Callers that read it should require it first.
static void PlayOut(Match& match) {
    for (int step = 0; step < 4000 && !match.result; ++step) match.Step();
}

// For matches in which neither side is a computer: both are marked ready by hand, then the match
// is stepped through its start until it is in play.
static void Begin(Match& match) {
    match.SetReady(0);
    match.SetReady(1);
    while (!match.IsPlaying()) match.Step();
}

TEST_CASE("computer players end every match in time, now one side and now the other") {
    const PackedDefinitions definitions;
    int wins[2] = {}, timeLimits = 0;
    constexpr uint32_t MATCHES = 12;
    for (uint32_t seed = 1; seed <= MATCHES; ++seed) {
        // Seeds 1, 2, 3, 4 give tiers 1, 2, 3, 0, so twelve seeds go through each of the four
        // tiers three times.
        Match match(ComputerMatch(seed, int(seed % 4)));
        PlayOut(match);
        REQUIRE(match.result);
        const MatchResult& result = *match.result;
        // Shown only if a check in this round fails, to tell which seed to play again.
        INFO("seed ", seed, ": team ", result.winningTeam, " after ", result.seconds, " s, deaths ",
             match.Side(0).deaths, ":", match.Side(1).deaths);
        CHECK(result.seconds > 25);
        CHECK(result.seconds < 181);
        // A draw has the team -1, which must not be used as an index.
        if (result.winningTeam >= 0) ++wins[result.winningTeam];
        timeLimits += result.timeLimitReached;
    }
    CHECK(wins[0] > 0);
    CHECK(wins[1] > 0);
    // Some matches have to run into the time limit, but not all of them, or the fights would
    // decide too little or too much.
    CHECK(timeLimits > 0);
    CHECK(timeLimits < int(MATCHES));
}

TEST_CASE("a match goes on when the definitions are loaded anew") {
    const PackedDefinitions definitions;
    Match undisturbed(ComputerMatch(1, 1)), match(ComputerMatch(1, 1));
    PlayOut(undisturbed);
    // Brings the match under way before the second load. The undisturbed match has the same seed
    // and so gives the expected winner and time.
    for (int step = 0; step < 400; ++step) match.Step();
    // The same content is loaded a second time while the first holder still lives, and the match
    // has to play on with it to the same end.
    const PackedDefinitions changed;
    PlayOut(match);
    REQUIRE(match.result);
    CHECK(match.result->winningTeam == undisturbed.result->winningTeam);
    CHECK(match.result->seconds == undisturbed.result->seconds);
}

TEST_CASE("a new player who does no more than play a card now and then wins the first matches") {
    const PackedDefinitions definitions;
    int wins = 0;
    constexpr uint32_t MATCHES = 10;
    // Six seconds, counted in steps. A press that comes to nothing is not repeated before the next
    // six seconds are over.
    constexpr int BETWEEN_CARDS = 6 * Match::STEPS_PER_SECOND;
    for (uint32_t seed = 1; seed <= MATCHES; ++seed) {
        Random random(seed);
        MatchPlayer beginner = FirstDeck(ePlayerType::Player);
        beginner.tier = 0;
        const MatchPlayer computer = MatchPlayer::Computer(beginner, {}, random);
        // The beginner is the model for his opponent's levels, but the computer has to pick
        // another hero.
        CHECK(computer.hero.cardDefId != beginner.hero.cardDefId);
        Match match({.seed = seed, .players = {beginner, computer}});
        // Only the human side is made ready by hand; the other one is a computer.
        match.SetReady(0);
        for (int step = 0; step < 5000 && !match.result; ++step) {
            if (step % BETWEEN_CARDS == 0) match.UseCard(0, random.Range(0, 3));
            match.Step();
        }
        // A match without a result after 5000 steps counts as not won. The result is tested first
        // because an empty one must not be read.
        wins += match.result && match.result->winningTeam == 0;
    }
    // Two lost matches of the ten are allowed, since the slots are pressed at random.
    CHECK(wins >= 8);
}

TEST_CASE("the computer has the levels of its opponent, up to what his trophies tell") {
    const PackedDefinitions definitions;
    constexpr int HIGHEST = 5;   // with so many trophies
    MatchPlayer player = FirstDeck(ePlayerType::Player);
    player.trophies = 900;
    player.hero.level = 2;
    player.engine.level = 3;
    // The six cards get levels 4 to 9. With a highest level of 5 the computer's have to be 4, 5,
    // 5, 5, 5, 5, while hero 2 and engine 3 lie below that limit and are taken over as they are.
    for (size_t i = 0; i < player.deck.size(); ++i) player.deck[i].level = int(i) + 4;
    Random random(1);
    const MatchPlayer computer = MatchPlayer::Computer(player, {}, random);
    CHECK(computer.hero.level == 2);
    CHECK(computer.engine.level == 3);
    // The loop below reads both decks with one index, so a different size has to end the case
    // here.
    REQUIRE(computer.deck.size() == player.deck.size());
    for (size_t i = 0; i < player.deck.size(); ++i)
        CHECK(computer.deck[i].level == std::min(player.deck[i].level, HIGHEST));
}

TEST_CASE("fights are no heaps, and use the depth of the field") {
    const PackedDefinitions definitions;
    int looks = 0, heaps = 0, troops = 0, offTheMiddle = 0, underHud = 0;
    for (uint32_t seed = 1; seed <= 5; ++seed) {
        Match match(ComputerMatch(seed, 3));
        // The step belongs to the loop header, so that the continue below still moves the match
        // on.
        for (; !match.result; match.Step()) {
            if (!match.IsPlaying()) continue;
            ++looks;
            heaps += match.Field().HasHeap();
            for (const auto& unit : match.Field().Units()) {
                const Vec2 at = unit->position;
                // True in two opposite corners only, where x and y differ in sign: a unit at
                // (-2.5, 2.3) counts, one at (2.5, 2.3) does not.
                const bool isAtHand = std::fabs(at.x) > 2 && at.x * at.y < 0;
                // For the Ruvududo the limit of 2.25 holds along the whole width, for other units
                // only in those corners.
                underHud += (isAtHand || unit->Is(UnitType::Ruvududo)) && std::fabs(at.y) > 2.25f;
                if (!unit->Is(UnitType::TeamFighter)) continue;
                // Counts sightings, not troops: one that is there for 100 steps adds 100. The
                // share that is off the middle is therefore a share of time.
                ++troops;
                offTheMiddle += std::fabs(unit->position.y) > 1;
            }
        }
    }
    // Short heaps are accepted, as long as they take less than a tenth of the steps in play.
    CHECK(heaps < looks / 10);
    CHECK(underHud == 0);
    CHECK(offTheMiddle > troops / 2);
}

TEST_CASE("the same seed plays the same match") {
    const PackedDefinitions definitions;
    Match first(ComputerMatch(5, 3)), second(ComputerMatch(5, 3));
    PlayOut(first);
    PlayOut(second);
    // Compared without a tolerance: equal seeds have to give the same steps, down to the last bit
    // of a health value.
    CHECK(first.result->seconds == second.result->seconds);
    CHECK(first.Field().Units().size() == second.Field().Units().size());
    CHECK(first.Field().Units()[0]->health == second.Field().Units()[0]->health);
}

TEST_CASE("a card costs its mana, and the next one takes its place") {
    const PackedDefinitions definitions;
    Match match({.arenaId = 1, .players = {FirstDeck(ePlayerType::Player), FirstDeck(ePlayerType::Player)}});
    Begin(match);
    // A view of the live side, which changes with each step. What has to be compared later is
    // therefore copied before the card is used.
    const MatchSide& side = match.Side(0);
    while (!side.cards[1].canUse) match.Step();

    const MatchCard next = side.nextCards.front(), played = side.cards[1].card;
    const float mana = side.mana;
    const int useNumber = side.cards[1].useNumber;
    const size_t units = match.Field().Units().size();
    match.UseCard(0, 1);
    match.Step();
    CHECK(side.playedSlot == 1);
    // More than 1 has to be gone, which a mere rounding or a step's worth of change could not
    // explain.
    CHECK(side.mana < mana - 1);
    CHECK(side.lastCard.cardDefId == played.cardDefId);
    // The card at the front of the queue moves into the emptied slot, and the played one goes to
    // the back of the queue.
    CHECK(side.cards[1].card.cardDefId == next.cardDefId);
    CHECK(side.cards[1].useNumber != useNumber);
    CHECK(side.nextCards.back().cardDefId == played.cardDefId);
    Run(match, 1.25f);   // longer than any card takes
    CHECK(match.Field().Units().size() > units);

    // Presses the slots 0, 1, 2 in turn at every step, with or without enough mana. The lowest
    // value seen shows that no press takes the mana below zero.
    float least = side.mana;
    for (int step = 0; step < 60; ++step) {
        match.UseCard(0, step % 3);
        match.Step();
        least = std::min(least, side.mana);
    }
    CHECK(least >= 0);
    // What a second adds while no card is pressed. It moves the match on by that second, so the
    // order of the two measurements matters: the early one has to come before the time is changed.
    const auto manaOfASecond = [&] {
        const float before = side.mana;
        Run(match, 1);
        return side.mana - before;
    };
    Run(match, 1.5f);
    const float early = manaOfASecond();
    // With 20 seconds left, mana has to come more than one and a half times as fast as before.
    match.Change({.timeLeft = 20});
    CHECK(manaOfASecond() > 1.5f * early);
}

TEST_CASE("cards and abilities that are pressed at the same moment are all used") {
    const PackedDefinitions definitions;
    Match match(
        {.players = {FirstDeck(ePlayerType::Player), FirstDeck(ePlayerType::Player)}, .plenty = true});
    Begin(match);
    Run(match, 2);
    // Puts the hero of team 0 at 1.4 from the other hero on the x axis, at the same height, before
    // the ability is pressed.
    match.Field().FindOf(0, UnitType::Ruvududo)->position =
        match.Field().FindOf(1, UnitType::Ruvududo)->position - Vec2(1.4f, 0);
    match.Step();
    // Three cards and an ability come between two steps, so the match has to keep them all and not
    // just the last one.
    for (const int slot : {0, 1, 2}) match.UseCard(0, slot);
    match.UseAbility(0, 2);
    while (!match.Field().FindOf(0, UnitType::Ruvududo)->rush) match.Step();   // players see it later
    // The other two abilities are pressed while the hero is still in his rush, and may not get
    // lost through it.
    match.UseAbility(0, 0);
    match.UseAbility(0, 1);
    Run(match, 1);
    // The tally shows that none of the presses was dropped: three cards and three abilities.
    CHECK(match.Side(0).tally.playedCards.size() == 3);
    CHECK(match.Side(0).tally.usedAbilities.size() == 3);
}

TEST_CASE("a fallen hero is back after his time") {
    const PackedDefinitions definitions;
    Match match({.players = {FirstDeck(ePlayerType::Player), FirstDeck(ePlayerType::Player)}});
    Begin(match);
    match.Change({.team = 0, .health = 0});
    // He is still away after 7 seconds and back after 9, so the check leaves some room around the
    // exact time of his return.
    Run(match, 7);
    CHECK_FALSE(match.Field().FindOf(0, UnitType::Ruvududo));
    Run(match, 2);
    CHECK(match.Field().FindOf(0, UnitType::Ruvududo));
}

TEST_CASE("who wins a match, and when") {
    struct Case {
        const char* what;
        // Applied in this order, with the pause after each. A winner of -1 stands for a draw.
        std::vector<MatchChange> events;
        int winner;
        bool timeLimitReached = false, reachedOvertime = false;
        float pause = 0.2f;   // seconds after each of them
    };
    // Each change sets only what it names: a time of 0 ends the current period, a health of 0
    // fells the hero, and lives of 1 leave a team its last heart.
    const MatchChange timeIsOver{.timeLeft = 0}, firstFalls{.team = 0, .health = 0},
        secondFalls{.team = 1, .health = 0}, firstCastle{.team = 0, .castle = 0},
        secondCastle{.team = 1, .castle = 0}, lastHeart{.team = 0, .lives = 1};
    // The time can be over twice. In "level to the end" each side has one knock-out, so the first
    // end of time leads into the overtime and the second ends the match as a draw. In the overtime
    // a single knock-out decides, and the time limit then does not count as reached.
    const Case cases[] = {
        {"one is ahead when the time is over", {secondFalls, timeIsOver}, 0, true},
        {"the first knock-out of the overtime", {timeIsOver, firstFalls}, 1, false, true},
        {"level to the end", {firstFalls, secondFalls, timeIsOver, timeIsOver}, -1, true, true},
        {"the last heart", {lastHeart, firstFalls}, 1},
        {"both last hearts at once",
         {lastHeart, {.team = 1, .lives = 1}, firstFalls, secondFalls},
         -1,
         false,
         false,
         0},
        {"a castle", {firstFalls, secondCastle}, 0},
        {"a castle, though the last heart goes while it falls", {lastHeart, secondCastle, firstFalls}, 0},
        {"a castle, though the time ends while it falls", {firstFalls, secondCastle, timeIsOver}, 0},
        {"the castle that falls first", {secondCastle, firstCastle}, 0},
        {"both castles at once", {firstCastle, secondCastle}, -1, false, false, 0},
    };
    const PackedDefinitions definitions;
    for (const Case& c : cases) {
        INFO(std::string(c.what));
        Match match(
            {.arenaId = 1, .players = {FirstDeck(ePlayerType::Player), FirstDeck(ePlayerType::Player)}});
        Begin(match);
        for (const MatchChange& event : c.events) {
            // No change before the last one may have decided the match yet. For the castle cases
            // this means that the result waits while the castle falls, though its winner is
            // settled.
            CHECK(!match.result);
            match.Change(event);
            Run(match, c.pause);
        }
        Run(match, 3);   // a castle falls slowly
        REQUIRE(match.result);
        CHECK(match.result->winningTeam == c.winner);
        CHECK(match.result->timeLimitReached == c.timeLimitReached);
        CHECK(match.result->reachedOvertime == c.reachedOvertime);
        // Once there is a result no slot may offer a card, whatever mana is left.
        CHECK(std::ranges::none_of(match.Side(0).cards, &CardSlot::canUse));
    }
}

TEST_CASE("each player's account hears of the match from his side") {
    const PackedDefinitions definitions;
    MatchPlayer stronger = FirstDeck(ePlayerType::Player);
    stronger.trophies = 900;
    stronger.hero.cardDefId = 1;
    Match match({.arenaId = 1, .players = {FirstDeck(ePlayerType::Player), stronger}});
    Begin(match);
    // One change takes both the hero and the castle of team 1, so that knock-outs, lives and
    // castle can be told apart in the two outcomes.
    match.Change({.team = 1, .health = 0, .castle = 0});
    Run(match, 3);
    const MatchOutcome first = match.OutcomeFor(0), second = match.OutcomeFor(1);
    // The second pair of brackets makes one bool of the condition, as doctest cannot take apart an
    // expression with && in it.
    CHECK((first.won && second.lost));
    CHECK((first.opponentTrophies == 900 && second.opponentTrophies == 0));
    // The lives start at 3 and the fallen hero has cost his side one.
    CHECK((first.livesLeft == 3 && second.livesLeft == 2));
    CHECK((first.knockOuts == 1 && second.deaths == 1));
    CHECK((first.razedCastle && !second.razedCastle));
    CHECK((first.heroCardId == 0 && second.heroCardId == 1));
}

TEST_CASE("an emote is shown when its player has it") {
    const PackedDefinitions definitions;
    MatchPlayer player = FirstDeck(ePlayerType::Player);
    player.emotes = {4};
    Match match({.players = {player, player}});
    // The player has only 4. In the second round 5 is refused, and -1 also shows that the 4 of the
    // step before is no longer up.
    for (const int emote : {4, 5, 255}) {
        match.ShowEmote(0, emote);
        match.Step();
        CHECK(match.Side(0).emote == (emote == 4 ? 4 : -1));
    }
}

TEST_CASE("some spells repeat the card before") {
    const PackedDefinitions definitions;
    constexpr int SPELL_CARD = 41, TROOP_CARD = 6;
    // Written into the loaded definition itself, so it has to come after the load and before the
    // match.
    KivDefinition::LookupDefinition<SpellDef>(11)->availabilityBasedOnPrevCard = true;
    MatchPlayer player = FirstDeck(ePlayerType::Player);
    // Level 3 marks the troop: the hero, the engine and the spell are at level 1, so counting
    // units of level 3 finds just what this card has summoned.
    player.deck = {{SPELL_CARD, 1}, {TROOP_CARD, 3}};
    Match match({.arenaId = 1, .players = {player, player}});
    Begin(match);
    const MatchSide& side = match.Side(0);
    // Waits up to 600 steps until the card can be used, plays it, and gives the mana that is gone
    // 25 steps later. What flows back in that time is included, so the value is a little below the
    // price.
    const auto play = [&](int cardDefId) {
        const auto held =
            std::ranges::find(side.cards, cardDefId, [](auto& slot) { return slot.card.cardDefId; });
        for (int step = 0; step < 600 && !held->canUse; ++step) match.Step();
        const float mana = side.mana;
        match.UseCard(0, int(held - side.cards.begin()));
        for (int step = 0; step < 25; ++step) match.Step();
        return mana - side.mana;
    };
    const auto troops = [&] {
        return std::ranges::count_if(match.Field().Units(), [](auto& unit) { return unit->level == 3; });
    };
    const auto spell =
        std::ranges::find(side.cards, SPELL_CARD, [](auto& slot) { return slot.card.cardDefId; });
    CHECK_FALSE(spell->canUse);   // there is nothing to repeat
    const float troopMana = play(TROOP_CARD);
    CHECK(troops() == 1);
    CHECK(play(SPELL_CARD) > troopMana + 1);   // as dear as both
    // The repeated troop has the level of the card before, not that of the spell, or it would not
    // be counted here.
    CHECK(troops() == 2);
}

TEST_CASE("a player's level makes heroes and castles a little better") {
    const PackedDefinitions definitions;
    MatchPlayer beginner = FirstDeck(ePlayerType::Player), veteran = beginner;
    veteran.level = 7;   // health of heroes, troops and castles by 2 %, then their power, and 1 % of speed
    Match match({.arenaId = 1, .players = {beginner, veteran}});
    // Both sides have the same cards at the same levels, so a difference between the teams can
    // come only from the player's level.
    const auto get = [&](int team, UnitType type, Attrib attribute) {
        return match.Field().FindOf(team, type)->Get(attribute);
    };
    struct Case {
        UnitType type;
        Attrib attribute;
        float factor;
    };
    // The last line is the counter-check: the engine gains health, but its power stays as it was.
    for (const Case& c : {Case{UnitType::Ruvududo, Attrib::Health, 1.02f},
                          {UnitType::Ruvududo, Attrib::Power, 1.02f},
                          {UnitType::Ruvududo, Attrib::Speed, 1.01f},
                          {UnitType::Engine, Attrib::Health, 1.02f},
                          {UnitType::Engine, Attrib::Power, 1}})
        CHECK(get(1, c.type, c.attribute) == doctest::Approx(c.factor * get(0, c.type, c.attribute)));
}

TEST_CASE("unit numbers come back only after a rest") {
    ShortIds ids(60);
    // The numbers run from 1 to 255, and 0 says that none is free.
    for (int i = 1; i <= 255; ++i) CHECK(ids.Take(0) == i);
    CHECK(ids.Take(0) == 0);
    // Number 7 is given back at 10 and has to rest for 60. At 69 only 59 have passed and there is
    // none to take; at 71 it is handed out again.
    ids.Free(7, 10);
    CHECK(ids.Take(69) == 0);
    CHECK(ids.Take(71) == 7);
}
