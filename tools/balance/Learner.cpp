/*
 * Plays for an unskilled player by doing at most one deed at a time and resting after it.
 */
#include "tools/balance/Learner.hpp"
#include "server/matches/Match.hpp"

constexpr int TEAM = 0;
constexpr int DEEDS = 7;   // three cards, three abilities, and where the hero goes

void Learner::Play(Match& match) {
    // Runs on before the match is under way, so the first deed may come at once.
    untilNextDeed -= Battlefield::STEP;
    if (skill.isGood || !match.IsPlaying() || untilNextDeed > 0) return;
    const int first = random.Range(0, DEEDS);
    // Starting with 5, it tries 5, 6, 0, 1 and so on. If nothing succeeds there is no rest, and
    // the next step tries again.
    for (int i = 0; i < DEEDS; ++i)
        if (Act(match, (first + i) % DEEDS)) return Rest();
}

// False when there is no point in it, and the player sees that.
bool Learner::Act(Match& match, int deed) {
    const MatchSide& side = match.Side(TEAM);
    const MatchUnit* hero = match.Field().FindOf(TEAM, UnitType::Ruvududo);
    const MatchUnit* enemy = match.Field().FindOf(1 - TEAM, UnitType::Ruvududo);
    if (!enemy) enemy = match.Field().FindOf(1 - TEAM, UnitType::Engine);
    const Vec2 anywhere = match.Field().Size() * Vec2(random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f));
    const Vec2 place = skill.knows && enemy ? enemy->position : anywhere;
    if (deed < 3) {
        // Without knowledge the tap goes ahead and counts as a deed, so even a useless one costs a
        // pause.
        if (skill.knows && !side.cards[size_t(deed)].canUse) return false;
        match.UseCard(TEAM, deed, place);
    } else if (deed < 6) {
        if (skill.knows && !side.abilities[size_t(deed - 3)].canUse) return false;
        match.UseAbility(TEAM, deed - 3);
    } else if (!skill.knows) {
        match.MoveHero(TEAM, place);
    } else {
        // Choosing the same target again would waste the deed.
        if (!hero || !enemy || hero->chosenTargetId == enemy->id) return false;
        match.ChooseTarget(TEAM, enemy->id);
    }
    return true;
}
