#include "server/matches/ComputerPlayer.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SpellDef.hpp"
#include "server/matches/Match.hpp"

constexpr float THOUGHT_SECONDS[] = {0.4f, 0.9f};   // between two decisions
constexpr float DANGER_GAP = 3;                     // of an enemy to the castle
constexpr float WEAK = 0.4f, WELL = 0.8f;           // of its health: the hero goes home, and comes back
constexpr float HELP_RADIUS = 2;

void ComputerPlayer::Play(Match& match) {
    untilNextThought -= Battlefield::STEP;
    if (untilNextThought > 0) return;
    untilNextThought = match.Field().random.Range(THOUGHT_SECONDS[0], THOUGHT_SECONDS[1]);
    PlayCard(match);
    LeadHero(match);
    UseAbilities(match);
}

void ComputerPlayer::PlayCard(Match& match) {
    const MatchSide& side = match.Side(team);
    int best = -1, bestCost = -1;
    Vec2 bestPlace{0};
    for (int slot = 0; slot < int(side.cards.size()); ++slot) {
        const CardSlot& held = side.cards[size_t(slot)];
        if (!held.canUse) continue;
        const int cost = KivDefinition::LookupDefinition<CardDef>(held.card.cardDefId)->manaCost;
        const auto place = cost > bestCost ? PlaceFor(match, held) : std::nullopt;
        if (!place) continue;
        best = slot;
        bestCost = cost;
        bestPlace = *place;
    }
    if (best >= 0) match.UseCard(team, best, bestPlace);
}

std::optional<Vec2> ComputerPlayer::PlaceFor(Match& match, const CardSlot& slot) const {
    const auto card = KivDefinition::LookupDefinition<CardDef>(slot.card.cardDefId);
    const auto spell =
        card->IsSpellCard() ? KivDefinition::LookupDefinition<SpellDef>(card->typeDefId) : nullptr;
    if (!spell) return Vec2(0);
    MatchEffect effect = MatchEffect::Of(*spell, slot.card.level);
    if (effect.radius == 0) effect.radius = HELP_RADIUS;
    const bool heals = effect.IsForFriends();
    std::optional<Vec2> best;
    size_t most = 1;   // two at least, or it is wasted
    for (const auto& unit : match.Field().Units()) {
        if (unit->dead || !unit->def->MobileUnit() || (unit->team == team) != heals) continue;
        auto hits = match.Field().UnitsIn(effect, unit->position, unit->team);
        std::erase_if(hits, [&](auto& hit) {
            return !hit.unit->def->MobileUnit() || (heals && hit.unit->health > hit.unit->maxHealth * 0.7f);
        });
        if (hits.size() <= most) continue;
        most = hits.size();
        best = unit->position;
    }
    return best;
}

void ComputerPlayer::LeadHero(Match& match) {
    Battlefield& field = match.Field();
    const MatchUnit* hero = field.FindOf(team, UnitType::Ruvududo);
    const MatchUnit* castle = field.FindOf(team, UnitType::Engine);
    if (!hero || !castle) return;
    const Vec2 home = castle->position * 0.9f;
    isResting = hero->health < hero->maxHealth * (isResting ? WELL : WEAK);
    if (isResting && glm::distance(hero->position, home) > 1) return match.MoveHero(team, home);
    if (const MatchUnit* intruder = field.Nearest(*castle, DANGER_GAP))
        return match.ChooseTarget(team, intruder->id);
    if (isResting) return;
    if (const MatchUnit* enemy = field.Nearest(*hero, hero->Get(Attrib::EngageDistance)))
        return match.ChooseTarget(team, enemy->id);

    // With the foremost troop, but not ahead of it.
    const float forward = castle->position.x > 0 ? -1 : 1;
    const MatchUnit* foremost = nullptr;
    for (const auto& unit : field.Units()) {
        if (unit->team != team || unit->dead || !unit->Is(UnitType::TeamFighter)) continue;
        if (!foremost || unit->position.x * forward > foremost->position.x * forward) foremost = unit.get();
    }
    match.MoveHero(team, foremost ? foremost->position - Vec2(forward, 0) : home);
}

void ComputerPlayer::UseAbilities(Match& match) {
    Battlefield& field = match.Field();
    const MatchUnit* hero = field.FindOf(team, UnitType::Ruvududo);
    if (!hero) return;
    const auto& abilities = match.Side(team).abilities;
    for (int slot = int(abilities.size()) - 1; slot >= 0; --slot) {   // the ultimate first
        const AbilitySlot& held = abilities[size_t(slot)];
        if (!held.canUse) continue;
        const MatchEffect effect = MatchEffect::Of(*held.def, hero->level);
        const bool heals = effect.healing > 0;
        const float reach = std::max({effect.radius, effect.distance, 1.0f});
        if (heals ? hero->health > hero->maxHealth * 0.6f : !field.Nearest(*hero, reach)) continue;
        return match.UseAbility(team, slot);
    }
}
