/*
 * Writes a developer's wishes into the setup of a match. ApplyTo treats the searching player as
 * the first of the two, and Deal gives each their level, hero and deck. The players are swapped
 * last, because own and other are references to fixed places in the setup.
 */
#include "server/matches/MatchStaging.hpp"
#include "engine/core/Record.hpp"
#include "server/matches/MatchSetup.hpp"

KV_RECORD(MatchStaging, void, team, arena, hero, theirHero, deck, theirDeck, level, theirLevel, lives,
          theirLives, health, theirHealth, castle, theirCastle, length, idle, autoplay, plenty)
KV_RECORD(MatchChange, void, timeLeft, castleDecides, silence, team, lives, health, castle)

static void Deal(MatchPlayer& player, int hero, const std::vector<int>& deck, int level) {
    if (level > 0) {
        player.hero.level = player.engine.level = level;
        for (MatchCard& card : player.deck) card.level = level;
    }
    if (hero >= 0) {
        player.hero.cardDefId = hero;
        player.heroSkinDefId = -1;
    }
    if (deck.empty()) return;
    player.deck.clear();
    // The new cards take the level of the hero, so the level has to be set before: with level 5
    // they all get 5, with 0 the level the hero had already.
    for (const int card : deck) player.deck.push_back({card, player.hero.level});
    player.staged.keepsOrder = true;
}

void MatchStaging::ApplyTo(MatchSetup& setup) const {
    auto& [own, other] = setup.players;
    own.staged = {.lives = lives, .health = health, .castle = castle, .autoplay = autoplay};
    other.staged = {.lives = theirLives, .health = theirHealth, .castle = theirCastle, .idle = idle};
    Deal(own, hero, deck, level);
    Deal(other, theirHero, theirDeck, theirLevel);
    if (idle) other.retaliates = false;
    if (arena >= 0) setup.arenaId = arena;
    setup.length = length;
    setup.plenty = plenty;
    if (team == 1) std::swap(own, other);
}
