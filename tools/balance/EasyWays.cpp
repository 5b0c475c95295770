/*
 * Finds out how far fixed rules of play get against the computer when they have a good deck. For
 * each way a population of decks goes through rounds of matches, sorting and replacement, all
 * driven by one Random that is handed along. The deck that ends up first then plays further
 * matches with an empty record, and only these are printed. Within a match, Act gives the orders
 * of a way before each step, while the computer's own row leaves them to autoplay.
 */
#include "tools/balance/EasyWays.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/EngineDef.hpp"
#include "engine/core/Random.hpp"
#include "server/matches/Match.hpp"
#include "tools/balance/EqualMatch.hpp"
#include <algorithm>
#include <cstdio>

constexpr int TEAM = 0;
constexpr size_t DECKS = 32;         // that compete in each round
constexpr int MATCHES_A_ROUND = 8;   // of each deck
constexpr float HOME = 2.2f;         // so near to his castle a hero is at home

namespace {

enum class eCost { Cheapest, Dearest };

// Whoever plays so needs no look at the battle.
struct EasyWay {
    const char* name;
    eCost card = eCost::Cheapest;               // of those in the hand, as soon as there is mana for it
    UnitType aim = UnitType::Engine;            // of spells: the enemy's castle or hero
    std::optional<UnitType> heroAttacks = {};   // none: he stands where he is
    bool usesAbilities = false;                 // as soon as they are ready
    bool staysHome = false;                     // the hero, before his castle
    bool isComputer = false;
};

// Indented names continue the row above them, so the order of the rows matters for reading the
// output.
constexpr EasyWay WAYS[] = {
    {.name = "for comparison: the computer", .isComputer = true},
    {"cheapest card, spells at the castle", eCost::Cheapest, UnitType::Engine},
    {"  and abilities at once", eCost::Cheapest, UnitType::Engine, {}, true},
    {"  and the hero at the castle", eCost::Cheapest, UnitType::Engine, UnitType::Engine, true},
    {"dearest card, spells at the castle", eCost::Dearest, UnitType::Engine},
    {"  and abilities at once", eCost::Dearest, UnitType::Engine, {}, true},
    {"  and the hero at the castle", eCost::Dearest, UnitType::Engine, UnitType::Engine, true},
    {"cheapest card, all at the hero", eCost::Cheapest, UnitType::Ruvududo, UnitType::Ruvududo, true},
    {"  and the own hero at home", eCost::Cheapest, UnitType::Ruvududo, {}, true, true},
    {"dearest card, all at the hero", eCost::Dearest, UnitType::Ruvududo, UnitType::Ruvududo, true},
    {"  and the own hero at home", eCost::Dearest, UnitType::Ruvududo, {}, true, true}};

struct Deck {
    MatchCard hero;
    std::vector<MatchCard> cards;
    int matches = 0, wins = 0, draws = 0;
    float seconds = 0;

    // Careful while it has hardly played.
    float Share() const { return float(wins + 1) / float(matches + 2); }
};

}   // namespace

// A card without a definition counts as free.
static int CostOf(const CardSlot& slot) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(slot.card.cardDefId);
    return card ? card->manaCost : 0;
}

static void Act(const EasyWay& way, Match& match) {
    const MatchSide& side = match.Side(TEAM);
    const CardSlot* chosen = nullptr;
    for (const CardSlot& slot : side.cards) {
        // Empty slots and those still cooling down are no choice at all, while a card that merely
        // cannot be used yet remains one.
        if (!slot.card || slot.coolDown > 0) continue;
        const bool isCheaper = chosen && CostOf(slot) < CostOf(*chosen);
        // Among equal costs, Cheapest keeps the earlier slot and Dearest takes the later one: of
        // costs 3, 3, 2 it picks the second.
        if (!chosen || isCheaper == (way.card == eCost::Cheapest)) chosen = &slot;
    }
    Battlefield& field = match.Field();
    const MatchUnit* aim = field.FindOf(1 - TEAM, way.aim);
    // Whether the card can be used is asked only after the choice. A way with the dearest card
    // therefore waits for it and does not play a cheaper one meanwhile.
    if (chosen && chosen->canUse && aim) match.UseCard(TEAM, int(chosen - side.cards.data()), aim->position);
    if (const MatchUnit* enemy = way.heroAttacks ? field.FindOf(1 - TEAM, *way.heroAttacks) : nullptr)
        match.ChooseTarget(TEAM, enemy->id);
    const MatchUnit* hero = field.FindOf(TEAM, UnitType::Ruvududo);
    const MatchUnit* castle = field.FindOf(TEAM, UnitType::Engine);
    // The margin keeps a hero who is near enough from being sent back at every step.
    if (way.staysHome && hero && castle && glm::distance(hero->position, castle->position) > HOME)
        match.MoveHero(TEAM, castle->position);
    for (size_t slot = 0; way.usesAbilities && slot < side.abilities.size(); ++slot)
        if (side.abilities[slot].canUse) match.UseAbility(TEAM, int(slot));
}

static void Play(const EasyWay& way, const EqualMatch& equals, Deck& deck, uint32_t seed) {
    // The seed decides the enemy and the luck; on the own side, hero, castle and cards are then
    // replaced, so that decks differ in nothing but hero and cards.
    MatchSetup setup = equals.Deal(seed);
    MatchPlayer& player = setup.players[TEAM];
    player.hero = deck.hero;
    player.engine.cardDefId = EngineDef::DEFAULT_ENGINE_CARD_ID;
    player.deck = deck.cards;
    player.staged.autoplay = way.isComputer;
    Match match(setup);
    for (const int team : {0, 1}) match.SetReady(team);
    while (!match.result) {
        if (match.IsPlaying() && !way.isComputer) Act(way, match);
        match.Step();
    }
    ++deck.matches;
    deck.wins += match.result->winningTeam == TEAM;
    // A negative winningTeam is a draw, which counts as a match but not as a win.
    deck.draws += match.result->winningTeam < 0;
    deck.seconds += match.result->seconds;
}

static Deck DealDeck(const EqualMatch& equals, Random& random) {
    const MatchPlayer player = equals.Deal(random.Next()).players[TEAM];
    return {player.hero, player.deck};
}

// With another hero or card. Players cannot take a card out without another one.
static Deck Changed(const Deck& deck, const EqualMatch& equals, Random& random) {
    // Only hero and cards are taken over, so the record starts at zero, even when the dealt card
    // is already in the deck and nothing changes.
    Deck changed{deck.hero, deck.cards};
    const Deck dealt = DealDeck(equals, random);
    // With six cards, places 0 to 5 are cards and 6 is the hero, so each has the same chance to be
    // exchanged.
    const size_t place =
        size_t(random.Range(0, int(deck.cards.size()) + 1));   // after the last card comes the hero
    if (place == deck.cards.size())
        changed.hero = dealt.hero;
    else if (std::ranges::count(deck.cards, dealt.cards[place].cardDefId, &MatchCard::cardDefId) == 0)
        changed.cards[place] = dealt.cards[place];
    return changed;
}

static Deck FindBestDeck(const EasyWay& way, const EqualMatch& equals, int rounds, Random& random) {
    std::vector<Deck> decks;
    while (decks.size() < DECKS) decks.push_back(DealDeck(equals, random));
    for (int round = 0; round < rounds; ++round) {
        for (Deck& deck : decks)
            for (int i = 0; i < MATCHES_A_ROUND; ++i) Play(way, equals, deck, random.Next());
        // Records grow over the rounds, and Share favours the longer one: 8 wins of 8 give 9/10,
        // but 30 of 32 give 31/34, a little more.
        std::ranges::stable_sort(decks, std::greater(), &Deck::Share);
        // The deck in place 16 becomes a changed copy of the best, the one in place 17 of the
        // second best. After the last round nothing is replaced, since new decks would have no
        // matches.
        for (size_t i = DECKS / 2; i < DECKS && round + 1 < rounds; ++i)
            decks[i] = Changed(decks[i - DECKS / 2], equals, random);
    }
    return decks.front();
}

void PrintEasyWays(const EqualMatch& equals, int rounds, int matches, int seed) {
    for (const EasyWay& way : WAYS) {
        // Seeded anew for each way, so that all begin with the same 32 decks.
        Random random{uint32_t(seed)};
        Deck best = FindBestDeck(way, equals, rounds, random);
        best = {best.hero, best.cards};   // its wins so far are those of the luckiest, too
        // The generator goes on from the search, so these matches get newly drawn seeds and do not
        // replay the rounds.
        for (int i = 0; i < matches; ++i) Play(way, equals, best, random.Next());
        std::printf("%-36s won %3d %%, drew %2d %%, in %3.0f s:", way.name, 100 * best.wins / matches,
                    100 * best.draws / matches, best.seconds / float(matches));
        // The hero goes in front only for the list below, when all matches are over.
        best.cards.insert(best.cards.begin(), best.hero);
        for (const MatchCard& held : best.cards)
            std::printf(" %s%s", KivDefinition::LookupDefinition<CardDef>(held.cardDefId)->niceName.c_str(),
                        &held == &best.cards.back() ? "\n" : ",");
        std::fflush(stdout);
    }
}
