#include "server/matches/ComputerPlayer.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SpellDef.hpp"
#include "server/matches/Match.hpp"

constexpr float THOUGHT_SECONDS[] = {0.4f, 1.1f};   // between two decisions
constexpr float DANGER_GAP = 5;                     // of an enemy to the castle
constexpr float ENOUGH_MANA = 8;                    // without danger it saves so much for a dearer card
constexpr float WEAK = 0.55f, WELL = 0.8f;          // of its health: the hero goes home, and comes back
constexpr float HOME = 0.8f;   // of the way to the castle, which shoots at whoever follows him there
constexpr float HELP_RADIUS = 2;
constexpr float WALKING = 0.5f;      // units a second
constexpr float COMPANY = 3.6f;      // who stands so near to each other fights together
constexpr float LAST_SECONDS = 40;   // in which it dares more, unless it is ahead
constexpr float COVER = 1;           // of a hero's gap to his castle: it protects him
constexpr int DARING = 2;            // the hero then takes on so many more enemies
constexpr float ESCORT = 3;          // he follows so far behind the foremost troop
constexpr float TALKATIVE = 0.6f;    // the chance that it says something
constexpr int GREETINGS[] = {0}, CHEERS[] = {1, 2, 4}, SIGHS[] = {5, 6, 7};   // emotes

void ComputerPlayer::Play(Match& match) {
    untilNextCard -= Battlefield::STEP;
    untilNextThought -= Battlefield::STEP;
    if (untilNextThought > 0) return;
    untilNextThought = match.Field().random.Range(THOUGHT_SECONDS[0], THOUGHT_SECONDS[1]);
    PlayCard(match);
    LeadHero(match);
    UseAbilities(match);
    Speak(match);
}

// It greets, and has something to say to most knock-outs, but not in the name of a player who is away.
void ComputerPlayer::Speak(Match& match) {
    if (match.Side(team).player.type != ePlayerType::AI) return;
    const int fallen = match.Side(team).deaths, beaten = match.Side(1 - team).deaths;
    const std::span<const int> emotes = !hasGreeted          ? std::span(GREETINGS)
                                        : fallen > ownFalls  ? std::span(SIGHS)
                                        : beaten > knockOuts ? std::span(CHEERS)
                                                             : std::span<const int>();
    hasGreeted = true;
    ownFalls = fallen;
    knockOuts = beaten;
    Random& random = match.Field().random;
    if (!emotes.empty() && random.Value() < TALKATIVE)
        match.ShowEmote(team, emotes[size_t(random.Range(0, int(emotes.size())))]);
}

const MatchUnit* ComputerPlayer::Intruder(Match& match, float mostGap) const {
    const MatchUnit* castle = match.Field().FindOf(team, UnitType::Engine);
    return castle ? match.Field().Nearest(*castle, mostGap) : nullptr;
}

void ComputerPlayer::PlayCard(Match& match) {
    const MatchSide& side = match.Side(team);
    int best = -1, bestCost = -1, dearest = 0;
    Vec2 bestPlace{0};
    for (int slot = 0; slot < int(side.cards.size()); ++slot) {
        const CardSlot& held = side.cards[size_t(slot)];
        const auto card = KivDefinition::LookupDefinition<CardDef>(held.card.cardDefId);
        if (!card) continue;
        if (card->IsTroopCard()) dearest = std::max(dearest, card->manaCost);
        if (!held.canUse || card->manaCost <= bestCost) continue;
        const auto place = PlaceFor(match, held);
        if (!place) continue;
        best = slot;
        bestCost = card->manaCost;
        bestPlace = *place;
    }
    const bool saves = bestCost < dearest && side.mana < ENOUGH_MANA && !Intruder(match, DANGER_GAP);
    if (best < 0 || saves || untilNextCard > 0) return;
    match.UseCard(team, best, bestPlace);
    if (ease) untilNextCard = match.Field().random.Range(ease->minTimerDelay, ease->maxTimerDelay);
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
    size_t most = 2;   // three at least, or a troop would do more
    for (const auto& unit : match.Field().UnitsToMeet()) {
        if (!unit->def->MobileUnit() || (unit->team == team) != heals) continue;
        auto hits = match.Field().UnitsIn(effect, unit->position, unit->team);
        std::erase_if(hits, [&](auto& hit) {
            const bool isWasted = heals ? hit.unit->health > hit.unit->maxHealth * 0.7f
                                        : glm::length(hit.unit->velocity) > WALKING;   // soon gone
            return !hit.unit->def->MobileUnit() || isWasted;
        });
        if (hits.size() <= most) continue;
        most = hits.size();
        best = unit->position;
    }
    return best;
}

const MatchUnit* ComputerPlayer::Foremost(const Match& match) const {
    const MatchUnit* foremost = nullptr;
    const auto progress = [this](const MatchUnit& unit) {
        return team == 0 ? -unit.position.x : unit.position.x;
    };
    for (const auto& unit : match.Field().UnitsToMeet()) {
        if (unit->team != team || !unit->Is(UnitType::TeamFighter)) continue;
        if (!foremost || progress(*unit) > progress(*foremost)) foremost = unit.get();
    }
    return foremost;
}

void ComputerPlayer::LeadHero(Match& match) {
    Battlefield& field = match.Field();
    const MatchUnit* hero = field.FindOf(team, UnitType::Ruvududo);
    const MatchUnit* castle = field.FindOf(team, UnitType::Engine);
    const MatchUnit* enemyCastle = field.FindOf(1 - team, UnitType::Engine);
    if (!hero || !castle || !enemyCastle) return;
    const Vec2 home = castle->position * HOME;
    const bool dares = HasToDare(match, *enemyCastle);
    isResting = !dares && hero->health < hero->maxHealth * (isResting ? WELL : WEAK);
    // At home he is sent only at who comes under its cover, or he would run to and fro.
    if (isResting && Gap(*hero, *castle) > COVER) return match.MoveHero(team, home);
    if (const MatchUnit* intruder = Intruder(match, isResting ? COVER : DANGER_GAP))
        return match.ChooseTarget(team, intruder->id);
    if (isResting) return;

    // He fights beside his troops, and does not run into more enemies than they can take.
    const MatchUnit* foremost = Foremost(match);
    const MatchUnit* enemy = field.Nearest(*hero, hero->Get(Attrib::EngageDistance));
    if (enemy && StrengthAt(match, enemy->position) >= (dares ? -DARING : 0))
        return match.ChooseTarget(team, enemy->id);
    const Vec2 back = glm::normalize(castle->position - enemyCastle->position);
    match.MoveHero(team, foremost ? foremost->position + back * ESCORT : home);
}

// At the end only a knock-out can still win, unless it is ahead. While the match is level, nobody dares it against
// a hero who stands before his castle, for he would win by just waiting there.
bool ComputerPlayer::HasToDare(Match& match, const MatchUnit& enemyCastle) const {
    const int lead = match.Side(1 - team).deaths - match.Side(team).deaths;
    const bool isLate = match.Phase() == eGameState::Overtime ||
                        match.PhaseSeconds() > DefManager::battleDefsFile->matchLength - LAST_SECONDS;
    if (!isLate || lead != 0) return isLate && lead < 0;
    const MatchUnit* enemy = match.Field().FindOf(1 - team, UnitType::Ruvududo);
    return !enemy || Gap(*enemy, enemyCastle) > COVER;
}

// Of its units at that place, less that of the enemies; a troop counts 1.
int ComputerPlayer::StrengthAt(const Match& match, Vec2 place) const {
    int strength = 0;
    for (const auto& unit : match.Field().UnitsToMeet()) {
        if (glm::distance(unit->position, place) > COMPANY) continue;
        const int worth = unit->Is(UnitType::TeamFighter) ? 1 : unit->Is(UnitType::Ruvududo) ? 2 : 3;
        strength += unit->team == team ? worth : -worth;
    }
    return strength;
}

void ComputerPlayer::UseAbilities(Match& match) {
    const MatchUnit* hero = match.Field().FindOf(team, UnitType::Ruvududo);
    if (!hero) return;
    const auto& abilities = match.Side(team).abilities;
    for (int slot = int(abilities.size()) - 1; slot >= 0; --slot) {   // the ultimate first
        const AbilitySlot& held = abilities[size_t(slot)];
        if (held.canUse && IsWorthIt(match, *hero, held)) return match.UseAbility(team, slot);
    }
}

bool ComputerPlayer::IsWorthIt(Match& match, const MatchUnit& hero, const AbilitySlot& slot) const {
    Battlefield& field = match.Field();
    const MatchEffect& effect = slot.effect;
    if (effect.healing > 0) {
        float missing = 0;
        for (const auto& hit : field.UnitsIn(effect, hero.position, team))
            if (hit.unit->def->MobileUnit())
                missing += std::min(hit.unit->maxHealth - hit.unit->health, effect.healing);
        return missing >= effect.healing * 0.8f;
    }
    if (effect.IsForFriends()) return field.Nearest(hero, hero.Get(Attrib::EngageDistance));
    // A hero is worth two troops, and an ultimate waits for more.
    int worth = 0;
    for (const auto& hit : field.HitsOf(hero, slot, field.Find(hero.chosenTargetId)))
        worth += hit.unit->Is(UnitType::Ruvududo) ? 2 : 1;
    return worth >= (slot.def->isUltimate ? 3 : 1);
}
