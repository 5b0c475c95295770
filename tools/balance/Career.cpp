/*
 * Simulates accounts that play one match after another against the computer, and prints how often
 * each skill wins. A career goes through a cycle: a match, whose outcome is added to the account,
 * then the full chests, then upgrades for the deck. The account is the state that carries over
 * from one match to the next. The luck of a career comes from Random::shared, which each new
 * career seeds again, so careers have to run one after another.
 */
#include "tools/balance/Career.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "server/accounts/DeckOperations.hpp"
#include "server/accounts/GrownAccount.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/NewAccount.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/matches/Match.hpp"
#include <cstdio>

constexpr int64_t BEGIN = 1'766'000'000;      // December 2025
constexpr int64_t PAUSE_SECONDS = 2 * 3600;   // between two matches
constexpr int SECOND_ARENA = 2;
constexpr int MATCHES_IN_ARENA = 10;   // of each player

Career::Career(const Skill& skill, uint32_t seed, const std::vector<std::string>& grown) : skill(skill) {
    // Seeded before the account is filled, so that whatever draws from Random::shared from here on
    // repeats with the same seed.
    Random::shared.Seed(seed);
    FillNewAccount(account, grown.empty() ? eNewAccount::NewPlayer : eNewAccount::FinishedPlayer, BEGIN);
    if (!grown.empty()) GrowAccount(account, grown);
}

PlayedMatch Career::Play() {
    PassTime(account, account.lastSeenUnix + PAUSE_SECONDS);
    MatchPlayer player = MatchPlayer::From(account.player);
    player.staged.autoplay = skill.isGood;
    const MatchPlayer computer = MatchPlayer::Computer(player, account.Now(), Random::shared);
    Match match(MatchSetup::Between(player, computer, Random::shared.Next()));
    Learner learner(skill, Random::shared.Next());
    match.SetReady(0);
    while (!match.result) {
        learner.Play(match);
        match.Step();
    }
    AddMatchOutcome(account, match.OutcomeFor(0));
    // The player was copied before the match, so this is the arena the match was played in, even
    // if its outcome has moved the account on.
    return {player.tier, match.result->winningTeam == 0, match.result->seconds};
}

void Career::OpenFullChests() {
    auto& chests = account.player.chests;
    // The exchange sets the idle crowns to zero while handing them over, so none is poured twice.
    PourCrowns(chests, std::exchange(account.player.numIdleCrowns, 0));
    std::vector<Ptr<ChestInst>> full;
    std::ranges::copy_if(chests, std::back_inserter(full), [](auto& chest) { return chest->IsFull(); });
    OpenChests(account, full);
}

int Career::UpgradeDeck() {
    const TeamInst& deck = *account.player.teams.at(0);
    std::vector<int> cards = deck.equippedCardsDefIds;
    cards.insert(cards.end(), {deck.ruvududoCardDefId, deck.engineCardDefId});
    int count = 0;
    // Each card is upgraded until UpgradeCard refuses, and only then the next has its turn. Where
    // cards draw on the same coins, the earlier ones go first.
    for (const int card : cards)
        while (UpgradeCard(account.player, card)) ++count;
    return count;
}

namespace {

// How some matches went.
struct Score {
    int matches = 0, wins = 0;
    float seconds = 0;

    void Add(const PlayedMatch& match) {
        ++matches;
        wins += match.isWon;
        seconds += match.seconds;
    }
    // Whole division rounds down: 2 wins in 3 matches print as 66.
    std::string Percent() const { return matches == 0 ? "-" : std::to_string(100 * wins / matches); }
    float Length() const { return seconds / float(matches); }
};

struct FirstMatches {
    Score training, nextTen, nextTwenty, others;
    std::vector<int> arrivals;   // in the second arena, after so many matches
    int upgrades = 0;
};

}   // namespace

static FirstMatches PlayFirst(const Skill& skill, int players, int matches, bool upgrades, int seed) {
    FirstMatches first;
    for (int i = 0; i < players; ++i) {
        // With seed 1 the fourth player gets 100003, whatever the skill and with or without
        // upgrades, so the rows compare the same beginnings.
        Career career(skill, uint32_t(seed * 100000 + i));
        int sinceTraining = 0, arrival = matches;
        for (int number = 0; number < matches; ++number) {
            const PlayedMatch match = career.Play();
            // Counted before the match is sorted in: the first one outside tier 0 is number 1 and
            // goes to nextTen, the 11th to nextTwenty, the 31st to the others.
            if (match.tier > 0) ++sinceTraining;
            // The number counts from 0, so it says how many matches came before. If this never
            // happens, arrival stays equal to matches.
            if (match.tier >= SECOND_ARENA) arrival = std::min(arrival, number);
            (sinceTraining == 0    ? first.training
             : sinceTraining <= 10 ? first.nextTen
             : sinceTraining <= 30 ? first.nextTwenty
                                   : first.others)
                .Add(match);
            career.OpenFullChests();
            if (upgrades) first.upgrades += career.UpgradeDeck();
        }
        first.arrivals.push_back(arrival);
    }
    std::ranges::sort(first.arrivals);
    return first;
}

static Score PlayInArena(const std::vector<std::string>& grown, const Skill& skill, int matches, int seed) {
    Score score;
    // A new career for each match keeps trophies and cards from adding up.
    for (int i = 0; i < matches; ++i) score.Add(Career(skill, uint32_t(seed * 100000 + i), grown).Play());
    return score;
}

void PrintCareers(int players, int matches, int seed) {
    std::printf(
        "matches won, in %%          in          arena 1,  arena 3   after training\n"
        "                           training    130 tr.            10  20 more  others  upgrades  arena 2\n");
    for (const Skill& skill : SKILLS) {
        const int inArena = players * MATCHES_IN_ARENA;
        std::printf("%-25s", skill.name);
        for (const bool upgrades : {true, false}) {
            const FirstMatches first = PlayFirst(skill, players, matches, upgrades, seed);
            // Training and the two arenas stand only in the first row. The second fills their
            // place with 55 characters: 25 for the name and 30 for these columns.
            if (upgrades)
                std::printf(
                    "%4s (%3.0f s) %8s %8s", first.training.Percent().c_str(), first.training.Length(),
                    PlayInArena({"1", R"({"trophies": 130})"}, skill, inArena, seed).Percent().c_str(),
                    PlayInArena({"3", "cards=4"}, skill, inArena, seed).Percent().c_str());
            else
                std::printf("%-55s", "   without upgrades");
            // The median, as arrivals are sorted; of 10 players it is the sixth.
            const int arrival = first.arrivals[first.arrivals.size() / 2];
            std::printf("%9s %8s %7s %9d   %s\n", first.nextTen.Percent().c_str(),
                        first.nextTwenty.Percent().c_str(), first.others.Percent().c_str(),
                        first.upgrades / players,
                        arrival < matches ? ("after " + std::to_string(arrival)).c_str() : "not yet");
        }
    }
}
