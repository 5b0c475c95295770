/*
 * Reads the options, loads the definitions and runs one of three studies: careers, easy ways, or
 * by default a series of matches between computers. In the default study each match is dealt from
 * its own seed, played to its end and counted into one Tally, which is printed after the last.
 * What can only be seen during a match is gathered step by step, the rest from its result. The
 * printing of cards may start many more matches, to measure the abilities of heroes.
 */
#include "content/GameRes.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Arguments.hpp"
#include "server/matches/Match.hpp"
#include "tools/balance/Career.hpp"
#include "tools/balance/EasyWays.hpp"
#include "tools/balance/EqualMatch.hpp"
#include "tools/balance/Habits.hpp"
#include <algorithm>
#include <array>
#include <cstdio>
#include <map>

constexpr const char* USAGE =
    "morvane-balance [options]: lets the computer play matches against itself and prints how long they last, "
    "how they end and which cards win them\n"
    "  --matches N   400 without it\n"
    "  --tier N      arena, and the cards that are found up to it; 3 without it\n"
    "  --level N     of cards and players; 3 without it\n"
    "  --hero ID     card of one side's hero\n"
    "  --seed N      other decks and other luck\n"
    "  --abilities N 100 without it: so many matches with each hero's first, second and last ability,\n"
    "                used whenever it hits by one of two sides that are the same otherwise\n"
    "  --players N   in place of all this, N new players of every skill play --matches each against the "
    "computer\n"
    "  --rounds N    in place of all this, ways to play that take no skill look for their best decks,\n"
    "                so many rounds long; 20 find most\n";

// The defaults, also those in EqualMatch, are repeated in USAGE and have to change together with
// it. While hero is NONE, both sides keep the heroes they were dealt.
struct BalanceOptions {
    EqualMatch equals;
    int matches = 400, hero = MatchCard::NONE;
    int seed = 1, abilities = 100, players = 0, rounds = 0;
};

// WinShare needs at least one match, which holds for records made by Count. With 3 wins and 2
// draws in 8 matches it is 0.5.
struct CardRecord {
    int matches = 0, wins = 0, draws = 0;
    float seconds = 0;
    // Half a win for a draw.
    float WinShare() const { return (float(wins) + float(draws) / 2) / float(matches); }
};

// By eDamageSourceType.
constexpr const char* KILLERS[] = {"poison", "heroes", "troops", "castles", "spells"};

// How a match came to its end.
static std::string EndOf(const Match& match) {
    const MatchResult& result = *match.result;
    // Has to come first: with a winner of -1, the loser below would be side 2.
    if (result.winningTeam < 0) return "draw";
    // The first reason that fits is named, so a razed castle counts as such even if the loser had
    // no lives left either.
    const std::string end = match.HasRazedCastle(result.winningTeam)        ? "castle"
                            : match.Side(1 - result.winningTeam).lives == 0 ? "last life"
                            : result.timeLimitReached ? "more knock-outs when the time was over"
                                                      : "knock-out";
    return result.reachedOvertime ? end + " in overtime" : end;
}

// Whether the player at the lower edge cannot see somebody because another stands before him.
static bool IsSomebodyHidden(const Battlefield& field) {
    constexpr float DEPTH = 0.67f, BAR = 0.25f, MOST_COVERED = 0.5f;   // of a body
    // The body as a rectangle on the screen, with y at its feet. Distances into the field shrink
    // by DEPTH, and the height ends a little below the health bar.
    const auto bodyOf = [](const MatchUnit& unit) {
        const float width = 1.5f * unit.def->radialSize;
        return Rect{unit.position.x - width / 2, unit.position.y * DEPTH, width,
                    unit.def->hpBarOffset.y - BAR};
    };
    for (const auto& unit : field.UnitsToMeet()) {
        const Rect body = bodyOf(*unit);
        for (const auto& other : field.UnitsToMeet()) {
            const Rect before = bodyOf(*other);
            // A smaller y is nearer to the lower edge. This also skips the unit itself.
            if (before.y >= body.y) continue;
            // The one before has the lower feet, so the overlap begins at the feet of the body
            // behind.
            const float wide = std::min(body.Right(), before.Right()) - std::max(body.x, before.x),
                        high = std::min(body.Top(), before.Top()) - body.y;
            // Both have to be positive, or two negative ones would make a positive area. A body 1
            // wide and 2 high is hidden by an overlap of 0.8 by 1.5, since 1.2 is more than 1.
            // Each unit in front is judged alone; partial covers do not add up.
            if (wide > 0 && high > 0 && wide * high > MOST_COVERED * body.width * body.height) return true;
        }
    }
    return false;
}

// What all matches together have shown.
struct Tally {
    std::vector<float> lengths;
    std::map<std::string, int> ends;
    std::map<eDamageSourceType, int> killers;   // of heroes
    std::map<int, CardRecord> cards;
    int looks = 0, heaps = 0, hidden = 0;   // steps; those with bodies that overlap, or hide one another
    std::array<int, 2> sideWins{};
};

static void PlayToTheEnd(Match& match, Tally& tally) {
    for (const int team : {0, 1})
        if (match.Side(team).player.type == ePlayerType::Player) match.SetReady(team);
    while (!match.result) {
        match.Step();
        // Steps outside of play count neither here nor in the next two lines, so both shares refer
        // to the same steps.
        tally.looks += match.IsPlaying();
        tally.heaps += match.IsPlaying() && match.Field().HasHeap();
        tally.hidden += match.IsPlaying() && IsSomebodyHidden(match.Field());
        // Looks at the units after each step, as the result of the match does not tell what the
        // heroes fell to.
        for (const auto& unit : match.Field().Units())
            if (unit->dead && unit->Is(UnitType::Ruvududo)) ++tally.killers[unit->hurtBy.sourceType];
    }
}

static void Count(const Match& match, Tally& tally) {
    const MatchResult& result = *match.result;
    tally.lengths.push_back(result.seconds);
    ++tally.ends[EndOf(match)];
    // A draw has no side to count for, and its negative number would be no index.
    if (result.winningTeam >= 0) ++tally.sideWins[size_t(result.winningTeam)];
    for (const int team : {0, 1}) {
        const MatchPlayer& player = match.Side(team).player;
        std::vector<MatchCard> held = player.deck;
        // Hero and castle are cards as well and get records like the rest.
        held.insert(held.end(), {player.hero, player.engine});
        for (const MatchCard& card : held) {
            // Made at its first use. A card held by both sides is counted twice in a match, once
            // as won and once as lost, which draws its share towards half.
            CardRecord& record = tally.cards[card.cardDefId];
            ++record.matches;
            record.wins += result.winningTeam == team;
            record.draws += result.winningTeam < 0;
            record.seconds += result.seconds;
        }
    }
}

static void PrintCards(const std::map<int, CardRecord>& cards, const BalanceOptions& options) {
    std::vector<std::pair<Ptr<CardDef>, CardRecord>> sorted;
    for (const auto& [id, record] : cards)
        sorted.emplace_back(KivDefinition::LookupDefinition<CardDef>(id), record);
    // Best cards first within each type. Equal shares stay in the order of their ids, which comes
    // from the map.
    std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) {
        if (a.first->cardType != b.first->cardType) return a.first->cardType < b.first->cardType;
        return a.second.WinShare() > b.second.WinShare();
    });
    std::printf("%5s  %-18s %7s %5s %8s%s\n", "card", "", "matches", "won", "seconds",
                options.abilities > 0 ? "   won with an ability used whenever it hits" : "");
    for (const auto& [card, record] : sorted) {
        std::printf("%5d  %-18s %7d %4.1f %% %7.0f", card->id, card->niceName.c_str(), record.matches,
                    100 * record.WinShare(), record.seconds / float(record.matches));
        // Each hero costs three times the matches of --abilities, 300 by default; 0 leaves these
        // columns out.
        for (int slot = 0; slot < 3 && options.abilities > 0 && card->IsHeroCard(); ++slot) {
            // Shows the row so far before the next matches keep it waiting.
            std::fflush(stdout);
            std::printf("%9.1f %%", 100 * ShareWithHabit(options.equals, card->id, slot, options.abilities,
                                                         options.seed));
        }
        std::printf("\n");
    }
}

static void Print(const BalanceOptions& options, Tally& tally) {
    // The places below are meaningful only in sorted lengths.
    std::sort(tally.lengths.begin(), tally.lengths.end());
    std::printf("seconds   ");
    for (const int percent : {0, 10, 25, 50, 75, 90, 100}) {
        // Of 400 lengths, 50 % is place 399 * 50 / 100 = 199, and 100 % is the last, 399. There
        // has to be at least one, which ReadOptions ensures.
        const size_t place = (tally.lengths.size() - 1) * size_t(percent) / 100;
        std::printf("%d %%: %.0f   ", percent, tally.lengths[place]);
    }
    std::printf("\nbodies overlap in %.1f %% of the time", 100.0 * tally.heaps / tally.looks);
    std::printf(", and somebody is hidden in %.1f %%", 100.0 * tally.hidden / tally.looks);
    // Side 1 is the left one. Draws belong to neither, so the two may add up to less than 100.
    std::printf("\nthe left side won %.1f %%, the right side %.1f %%",
                100.0 * tally.sideWins[1] / options.matches, 100.0 * tally.sideWins[0] / options.matches);
    std::printf("\nended by\n");
    for (const auto& [end, count] : tally.ends)
        std::printf("  %3d %%  %s\n", count * 100 / options.matches, end.c_str());

    // The source type is the index into KILLERS, so a new type needs a name there, in the same
    // place.
    std::printf("heroes fell to");
    for (const auto& [killer, count] : tally.killers)
        std::printf("   %s: %.1f a match", KILLERS[size_t(killer)], double(count) / options.matches);
    std::printf("\n");
    PrintCards(tally.cards, options);
}

static void Play(const BalanceOptions& options) {
    Tally tally;
    for (int i = 0; i < options.matches; ++i) {
        // Seed 1 plays 100000, 100001 and so on, and seed 2 starts at 200000, so up to 100000
        // matches the series share no seed.
        const uint32_t seed = uint32_t(options.seed * 100000 + i);
        MatchSetup setup = options.equals.Deal(seed);
        // The side with the chosen hero alternates, so that he does not profit from a better side.
        if (options.hero != MatchCard::NONE) setup.players[seed % 2].hero.cardDefId = options.hero;
        Match match(setup);
        PlayToTheEnd(match, tally);
        Count(match, tally);
    }
    Print(options, tally);
}

static BalanceOptions ReadOptions(int count, char** words) {
    BalanceOptions options;
    // Holds references into options, so Take below writes straight into its fields.
    const std::pair<std::string_view, int&> numbers[] = {
        {"--matches", options.matches}, {"--tier", options.equals.tier}, {"--level", options.equals.level},
        {"--hero", options.hero},       {"--seed", options.seed},        {"--abilities", options.abilities},
        {"--players", options.players}, {"--rounds", options.rounds}};
    Arguments arguments(count, words, USAGE);
    while (arguments.Next()) {
        const auto known =
            std::ranges::find_if(numbers, [&](const auto& number) { return arguments.Is(number.first); });
        // An unknown word leaves nothing to take a number for, so this call must not return.
        if (known == std::end(numbers)) arguments.FailAsUnknown();
        arguments.Take(known->second);
    }
    // Later code divides by the number of matches.
    if (options.matches < 1) arguments.Fail("Somebody has to play");
    return options;
}

int main(int count, char** arguments) {
    const BalanceOptions options = ReadOptions(count, arguments);
    try {
        // The loader has to be set before the definitions are read, and these before any study,
        // since dealing looks up arenas and cards.
        GameRes::loadDefinitions = &LoadJSONDefs;
        GameRes::EditorLoadDefsFromDisk();
        // Given both, --players goes before --rounds.
        if (options.players > 0)
            PrintCareers(options.players, options.matches, options.seed);
        else if (options.rounds > 0)
            PrintEasyWays(options.equals, options.rounds, options.matches, options.seed);
        else
            Play(options);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
