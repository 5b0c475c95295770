/*
 * Deals the setup of a match between two computer players of equal tier, trophies and level,
 * drawing heroes and decks from a generator of its own, so that the same seed gives the same
 * setup.
 */
#include "tools/balance/EqualMatch.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Random.hpp"
#include <stdexcept>

constexpr int64_t TOP_TROPHIES = 3000;   // with so many, cards of every level meet their equals

constexpr DateTime ALL_CARDS_OUT = DateTime::FromUnixSeconds(4000000000);   // in 2096

MatchSetup EqualMatch::Deal(uint32_t seed) const {
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(tier);
    if (!arena) throw std::runtime_error("There is no arena " + std::to_string(tier));
    Random random(seed);
    MatchPlayer model{.tier = tier, .trophies = TOP_TROPHIES, .level = uint32_t(level)};
    model.hero.level = model.engine.level = level;
    model.deck.assign(6, {0, level});
    MatchSetup setup{.arenaId = arena->id, .seed = seed};
    for (MatchPlayer& player : setup.players) {
        player = MatchPlayer::Computer(model, ALL_CARDS_OUT, random);
        // Set after Computer has filled the player, as the assignment above replaces the whole of
        // it. Callers have to call SetReady for such sides.
        player.type = ePlayerType::Player;   // at full strength
        player.staged.autoplay = true;
        model.hero = player.hero;   // the second takes another one
    }
    return setup;
}
