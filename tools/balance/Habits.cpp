/*
 * Measures what a simple habit is worth: two identical sides play on autoplay, and one of them
 * also uses a given ability whenever it would hit.
 */
#include "tools/balance/Habits.hpp"
#include "server/matches/Match.hpp"
#include "tools/balance/EqualMatch.hpp"

// Those for friends: whenever there is a fight.
static bool Hits(Battlefield& field, const MatchUnit& hero, const AbilitySlot& slot) {
    if (slot.effect.IsForFriends()) return field.Nearest(hero, hero.Get(Attrib::EngageDistance));
    return !field.HitsOf(hero, slot, field.Find(hero.chosenTargetId)).empty();
}

// Half a win for a draw.
static float Play(MatchSetup setup, int heroCardDefId, int slot) {
    // Consecutive seeds alternate the side with the habit, so an advantage of one side evens out.
    const int team = int(setup.seed % 2);
    MatchPlayer& model = setup.players[0];
    model.hero.cardDefId = heroCardDefId;
    // Copied after the hero is exchanged, so that both sides have him.
    setup.players[1] = model;
    Match match(setup);
    for (const int side : {0, 1}) match.SetReady(side);
    while (!match.result) {
        const MatchUnit* hero = match.Field().FindOf(team, UnitType::Ruvududo);
        const AbilitySlot& ability = match.Side(team).abilities[size_t(slot)];
        if (hero && ability.canUse && Hits(match.Field(), *hero, ability)) match.UseAbility(team, slot);
        match.Step();
    }
    const int winner = match.result->winningTeam;
    return winner < 0 ? 0.5f : float(winner == team);
}

float ShareWithHabit(const EqualMatch& equals, int heroCardDefId, int slot, int matches, int seed) {
    float wins = 0;
    // With 100 matches, 55 wins and 10 draws give 0.6.
    for (int i = 0; i < matches; ++i)
        wins += Play(equals.Deal(uint32_t(seed * 100000 + i)), heroCardDefId, slot);
    return wins / float(matches);
}
