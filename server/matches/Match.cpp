/*
 * Runs one match between two sides, from loading to its end, in steps of fixed length. The
 * constructor builds the field and gives each side its castle, hero, abilities and first cards.
 * Between steps the players' calls leave wishes in their MatchSide or orders on their hero; Step
 * turns them into what that step shows and moves the phase along. While the match is played,
 * StepPlaying lets the computer act, serves both sides, moves the field, and then counts deaths
 * and blows before Judge decides. Finish writes the result and starts the closing phase. Sides are
 * indexed by team 0 and 1, so the opponent is 1 - team.
 */
#include "server/matches/Match.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/matches/ComputerPlayer.hpp"
#include "server/matches/MatchStaging.hpp"
#include <stdexcept>

constexpr float STEP = Battlefield::STEP;
constexpr float QUEUE_SECONDS = 1;            // so long before it can be used, a card can be tapped already
constexpr float CASTLE_FALL_SECONDS = 2.6f;   // games show its explosions before the match ends
// With setup.plenty no ability has to wait longer than this, in seconds.
constexpr float PLENTY_COOLDOWN = 2;

// What a card plays. Throws when the definitions lack it: no match can begin so.
template <class T> static Ptr<T> PlayedBy(const MatchCard& card) {
    // Two lookups in a row: the card's id gives its CardDef, whose typeDefId gives the T. If
    // either finds nothing, the same exception leaves through PrepareSide and the constructor.
    const auto def = KivDefinition::LookupDefinition<CardDef>(card.cardDefId);
    const auto played = def ? KivDefinition::LookupDefinition<T>(def->typeDefId) : nullptr;
    if (!played) throw std::runtime_error("No definition for card " + std::to_string(card.cardDefId));
    return played;
}

// How the computer goes easy on beginners; none: it does not.
static Ptr<AIEaseCapabilities> EaseOf(const MatchPlayer& player) {
    // Both limits are inclusive, and the first entry that fits wins where ranges overlap.
    const auto& all = DefManager::globalGameDefs->AiEaseCapabilities;
    const auto own = std::ranges::find_if(all, [&](const auto& ease) {
        return player.trophies >= ease->minTrophies && player.trophies <= ease->maxTrophies;
    });
    return player.type == ePlayerType::AI && own != all.end() ? *own : nullptr;
}

// The player's profile shows it by the same rule.
static SideBonus BonusOf(const MatchPlayer& player) {
    SideBonus bonus;
    using enum ePlayerLevelUpgradeType;
    // Points into the local bonus, so the loop below fills it in place.
    const std::pair<ePlayerLevelUpgradeType, float*> upgraded[] = {
        {HeroPowerBonus, &bonus.hero.power},  {HeroHPBonus, &bonus.hero.health},
        {HeroSpeedBonus, &bonus.hero.speed},  {EngineHPBonus, &bonus.castle.health},
        {TroopHPBonus, &bonus.troops.health}, {TroopPowerBonus, &bonus.troops.power}};
    const auto& levels = DefManager::globalGameDefs->levelDefs;
    // A player of level 3 gets the upgrades of entries 0, 1 and 2, and a level beyond the list
    // gets the whole list. Upgrades of the same type add up: 0.1 twice gives 0.2.
    for (size_t i = 0; i < std::min<size_t>(levels.size(), player.level); ++i) {
        for (const auto& [type, value] : upgraded) {
            if (levels[i]->upgradeType == type) *value += levels[i]->upgradeValue;
        }
    }
    // The modifier is a factor while bonuses are added, hence the - 1: a modifier of 0.8 takes 0.2
    // from health and power of all three groups. Speed stays as it is.
    if (const auto ease = EaseOf(player)) {
        for (UnitBonus* units : {&bonus.hero, &bonus.castle, &bonus.troops}) {
            units->health += ease->attributeModifier - 1;
            units->power += ease->attributeModifier - 1;
        }
    }
    return bonus;
}

// The members are set up in the order in which the header declares them. rules refers into what
// battleDefs holds, so battleDefs must stay declared before it and must not be replaced during the
// match.
Match::Match(const MatchSetup& setup)
    : setup(setup), arena(KivDefinition::LookupDefinition<ArenaDef>(setup.arenaId)),
      battleDefs(DefManager::battleDefsFile), rules(*battleDefs) {
    // Two spawns are needed because Spawn falls back on the entry at the team's index.
    if (!arena || arena->spawnInfo.size() < 2)
        throw std::runtime_error("No arena " + std::to_string(setup.arenaId));
    field = std::make_unique<Battlefield>(rules, arena->dimensions, setup.seed);
    // The field has a side's bonuses before PrepareSide summons its units. The computers are added
    // in team order, as StepPlaying finds them by index.
    for (const int team : {0, 1}) {
        field->bonuses[size_t(team)] = BonusOf(setup.players[size_t(team)]);
        PrepareSide(team);
        computers.emplace_back(team, EaseOf(setup.players[size_t(team)]));
    }
}

// Defined here because the header merely declares ComputerPlayer, and destroying a vector of them
// needs the complete class.
Match::~Match() = default;

// Looks for the entry with the team's id first. If both entries carry teamId 0, team 0 gets the
// first of them and team 1 falls back on all[1].
const PlayerSpawnInfo& Match::Spawn(int team) const {
    const auto& all = arena->spawnInfo;
    const auto own =
        std::find_if(all.begin(), all.end(), [team](auto& spawn) { return spawn.teamId == team; });
    return own == all.end() ? all[size_t(team)] : *own;
}

void Match::PrepareSide(int team) {
    MatchSide& side = sides[size_t(team)];
    // Comes first, since PlaceHero and the lookups below read the player from the side, not from
    // the setup.
    side.player = setup.players[size_t(team)];
    const MatchPlayer::Staged& staged = side.player.staged;
    side.lives = staged.lives > 0 ? staged.lives : rules.heroLives;
    side.mana = rules.startingMana;
    // An entry for this arena's tier replaces the general starting mana; with several for one tier
    // the last one counts.
    for (const ArenaTierOverrideValues& values : rules.arenaOverrideValues) {
        if (values.arenaTier == arena->tierNumber) side.mana = values.startingMana;
    }
    MatchUnit* castle = field->Summon(PlayedBy<EngineDef>(side.player.engine), side.player.engine.level, team,
                                      Spawn(team).enginePosition);
    // A share that scales the health the castle was summoned with: 0.5 leaves half.
    castle->health *= staged.castle;
    PlaceHero(team);

    for (const int id : PlayedBy<RuvududoDef>(side.player.hero)->abilityDefIds) {
        const auto ability = KivDefinition::LookupDefinition<AbilityDef>(id);
        if (!ability || !ability->activatedFromUi) continue;
        // The sort order is the slot, 0 to 2; at() throws for anything else, so such a definition
        // stops the match from being made. Abilities start with half their cooldown: one of 10
        // seconds can be used after 5 at the normal rate.
        side.abilities.at(size_t(ability->uiSortOrder)) = {
            {ability, MatchEffect::Of(*ability, side.player.hero.level), ability->coolDown / 2}};
    }

    side.nextCards.assign(side.player.deck.begin(), side.player.deck.end());
    if (rules.shuffleCards && !staged.keepsOrder) {
        // Shuffles from the back: each round settles position i - 1 with a card drawn from the
        // front part, which the next round leaves alone.
        for (size_t i = side.nextCards.size(); i > 1; --i) {
            std::swap(side.nextCards[i - 1], side.nextCards[size_t(field->random.Range(0, int(i)))]);
        }
    }
    // Takes cards off the front, so of a deck of eight three lie in the slots and five wait.
    for (CardSlot& slot : side.cards) DealInto(slot, side);
}

// Serves both the start and each respawn. It reads the player from the side, so changes made
// during the match, as by SetRetaliates, hold for the next hero too.
void Match::PlaceHero(int team) {
    const MatchPlayer& player = sides[size_t(team)].player;
    MatchUnit* hero = field->Summon(PlayedBy<RuvududoDef>(player.hero), player.hero.level, team,
                                    Spawn(team).ruvududoPosition);
    if (!hero) return;   // tried again in the next step
    hero->health *= player.staged.health;
    hero->skinDefId = player.heroSkinDefId;
    hero->retaliates = player.retaliates;
    // At the start the phase is still LoadingMatch, so this protects heroes who come back, not the
    // first ones.
    if (IsPlaying()) field->Give(*hero, {.status = StatusEffectDef::INVULNERABLE_ID});
}

void Match::DealInto(CardSlot& slot, MatchSide& side) {
    // With nothing waiting, the slot keeps its card and its number.
    if (side.nextCards.empty()) return;
    slot.card = side.nextCards.front();
    side.nextCards.pop_front();
    // Counts round from 255 to 0. With a deck of three a played card comes straight back into its
    // slot, and this number is what tells the two apart.
    slot.useNumber = (slot.useNumber + 1) % 256;
}

// Restarts the phase's clock. Step adds its STEP afterwards; Judge and Finish run outside that
// part and set the first STEP themselves.
void Match::Enter(eGameState next) {
    phase = next;
    phaseSeconds = 0;
}

bool Match::TipsAreShown() const {
    // One beginner is enough: the tips then hold up the match for both sides.
    return std::any_of(sides.begin(), sides.end(), [&](const MatchSide& side) {
        return side.player.type == ePlayerType::Player && setup.mode == eGameMode::Regular &&
               side.player.trainingBattlesWon < DefManager::globalGameDefs->TrainingBattles() &&
               arena->IsTutorialArena();
    });
}

void Match::Step() {
    // What the last step told is cleared first, so that whatever happens below belongs to this
    // step alone.
    field->ForgetStep();
    for (MatchSide& side : sides) {
        side.casts.clear();
        side.playedSlot = -1;
        // Orders that came in since the last step become this step's announcements and are reset
        // at once, so each is told in one step.
        side.saysMove = std::exchange(side.walks, false);
        side.saysAttack = std::exchange(side.aims, false);
        side.emote = std::exchange(side.wantedEmote, -1);
    }
    // The next phase begins with its first step, so that its seconds are never 0 in what the players see.
    switch (phase) {
    case eGameState::LoadingMatch:
        // Waits for human players who are not ready, but no longer than the rules allow. Computer
        // sides do not hold it up.
        if (phaseSeconds < rules.waitForReadyMessagesTime && std::ranges::any_of(sides, [](auto& side) {
                return side.player.type == ePlayerType::Player && !side.isReady;
            }))
            break;
        Enter(eGameState::IntroAnimation);
        break;
    case eGameState::IntroAnimation:
        if (phaseSeconds >= rules.introAnimationTime)
            Enter(TipsAreShown() ? eGameState::TutorialTips : eGameState::ReadyFight);
        break;
    case eGameState::TutorialTips:
        if (phaseSeconds >= rules.tutorialTipTime) Enter(eGameState::ReadyFight);
        break;
    case eGameState::ReadyFight:
        if (phaseSeconds < rules.readyFightTime) break;
        Enter(eGameState::Match);
        // A shorter match starts with its clock ahead: with a matchLength of 180 and a length of
        // 60 it begins at 120 and so plays the last rounds. A length above the rule's is cut to it
        // by the 0.
        if (setup.length > 0) phaseSeconds = std::max(rules.matchLength - setup.length, 0.0f);
        break;
    case eGameState::PostMatch:
        if (phaseSeconds >= rules.endDelay) Enter(eGameState::Ended);
        break;
    // Match and Overtime are left through Judge or Finish, and Ended stays.
    default: break;
    }
    phaseSeconds += STEP;
    // Asked after the switch, so the step that enters Match is already played.
    if (IsPlaying()) StepPlaying();
}

// The order matters. The computers come first, so that StepSide serves their wishes in the same
// step; deaths are counted after the field has moved; Judge comes last and sees this step's lives
// and knock-outs.
void Match::StepPlaying() {
    playedSeconds += STEP;
    const auto& rounds = phase == eGameState::Match ? rules.roundData : rules.overtimeRoundData;
    // The last round that has begun counts, which needs rounds sorted by time: with rounds at 0,
    // 60 and 120, second 75 is in the one from 60. Overtime has its own list and its own clock.
    for (const MatchRoundData& round : rounds) {
        if (round.roundTime > phaseSeconds) break;
        manaPerSecond = round.manaPerSecond;
        coolDownRate = round.abilityCooldownRate;
    }
    for (const ArenaTierOverrideValues& values : rules.arenaOverrideValues) {
        // Multiplies the rate the loop above has just set. That needs a first round that begins by
        // the first step; otherwise the factor would be applied to its own product again.
        if (values.arenaTier == arena->tierNumber) manaPerSecond *= values.manaRegenModifier;
    }
    for (const int team : {0, 1}) {
        const MatchSide& side = sides[size_t(team)];
        const MatchPlayer::Staged& staged = side.player.staged;
        // The computer also stands in for a human who is not ready. A staged idle side does
        // nothing at all, even with autoplay.
        if (!staged.idle && (!side.isReady || staged.autoplay)) computers[size_t(team)].Play(*this);
    }
    for (const int team : {0, 1}) StepSide(team);
    field->Step();
    // The list is emptied before the kills. It holds ids, as a unit may have gone since Change put
    // it there. Killing here, ahead of CountDeaths, lets the fall count in this same step.
    for (const int id : std::exchange(doomed, {}))
        if (MatchUnit* unit = field->Find(id)) field->Kill(*unit);
    for (const auto& unit : field->Units()) {
        // Effects add to manaGiven when they run; here it reaches the side, up to the maximum.
        float& mana = sides[size_t(unit->team)].mana;
        mana = std::min(mana + unit->manaGiven, rules.maxMana);
    }
    CountDeaths();
    CountBlows();
    Judge();
}

// Mana, respawn and cooldowns come first, then the marks made from them, then the wishes, which
// are granted by those marks.
void Match::StepSide(int team) {
    MatchSide& side = sides[size_t(team)];
    side.mana = setup.plenty ? rules.maxMana : std::min(side.mana + manaPerSecond * STEP, rules.maxMana);
    MatchUnit* hero = field->FindOf(team, UnitType::Ruvududo);
    if (!hero) {
        // If PlaceHero finds no room the time stays 0 and the next step tries again. The local
        // hero stays null even when it succeeds, so abilities are usable from the step after the
        // return.
        side.respawnIn = std::max(side.respawnIn - STEP, 0.0f);
        if (side.respawnIn == 0) PlaceHero(team);
    }
    for (CardSlot& slot : side.cards) slot.coolDown = std::max(slot.coolDown - STEP, 0.0f);
    MarkUsableCards(team);
    for (AbilitySlot& slot : side.abilities) {
        // The round's rate speeds up abilities but not cards: at a rate of 2, a cooldown of 10
        // seconds is over in 5.
        slot.coolDown = std::max(slot.coolDown - STEP * coolDownRate, 0.0f);
        if (setup.plenty) slot.coolDown = std::min(slot.coolDown, PLENTY_COOLDOWN);
        slot.canUse = slot.def && slot.coolDown == 0 && hero && field->CanUse(*hero, slot);
    }
    PlayWantedCard(team);
    UseWantedAbility(team);
}

// Marks what can be played now and what may be asked for shortly ahead. It runs again after a card
// is played, because mana and slot have changed.
void Match::MarkUsableCards(int team) {
    MatchSide& side = sides[size_t(team)];
    const bool hasHero = field->FindOf(team, UnitType::Ruvududo);
    for (CardSlot& slot : side.cards) {
        slot.canUse = slot.canQueue = false;
        const auto card = KivDefinition::LookupDefinition<CardDef>(slot.card.cardDefId);
        // Without a castle none of the side's cards can be used or queued.
        if (!card || !field->FindOf(team, UnitType::Engine)) continue;
        const auto spell =
            card->IsSpellCard() ? KivDefinition::LookupDefinition<SpellDef>(card->typeDefId) : nullptr;
        // Some spells need the own hero, the enemy's hero, or an earlier card to repeat.
        if (spell &&
            ((spell->requiresHero && !hasHero) || (spell->availabilityBasedOnPrevCard && !side.lastCard) ||
             (spell->requiresEnemyHero && !field->FindOf(1 - team, UnitType::Ruvududo)))) {
            continue;
        }
        // With a cost of 5, 4.6 mana and 0.5 a second, 0.4 are missing, which takes 0.8 seconds:
        // the card can be queued but not used yet. With 4 mana it would take 2 seconds, too long.
        // When nothing is missing, the cooldown decides alone.
        const float missing = float(card->GetFullManaCost(side.manaOfLastTroop)) - side.mana;
        slot.canUse = missing <= 0 && slot.coolDown == 0;
        slot.canQueue = std::max(missing / manaPerSecond, slot.coolDown) <= QUEUE_SECONDS;
    }
}

// Takes at most one card a step, the oldest wish first.
void Match::PlayWantedCard(int team) {
    MatchSide& side = sides[size_t(team)];
    if (side.wantedCards.empty()) return;
    const auto wanted = side.wantedCards.front();
    CardSlot& slot = side.cards[size_t(wanted.slot)];
    // A card that will soon be ready is waited for while it is the sole wish. Once another stands
    // behind it, it is dropped below so that it does not hold up the newer one.
    if (!slot.canUse && slot.canQueue && side.wantedCards.size() == 1) return;
    side.wantedCards.erase(side.wantedCards.begin());
    if (!slot.canUse) return;
    const MatchCard played = slot.card;
    auto card = KivDefinition::LookupDefinition<CardDef>(played.cardDefId);
    // Read before card may be swapped for the repeated one, so the time is that of the card in the
    // slot. The cost is likewise taken before manaOfLastTroop changes.
    const float castTime = card->castTime;
    side.mana -= float(card->GetFullManaCost(side.manaOfLastTroop));
    const auto spell = KivDefinition::LookupDefinition<SpellDef>(card->IsSpellCard() ? card->typeDefId : -1);
    // A repeating spell plays the last card again and leaves lastCard as it was, so a second
    // repeat finds the same card and not the spell itself.
    if (spell && spell->availabilityBasedOnPrevCard)
        card = KivDefinition::LookupDefinition<CardDef>(side.lastCard.cardDefId);
    else
        side.lastCard = played;
    if (card->IsTroopCard()) side.manaOfLastTroop = card->manaCost;
    side.playedSlot = wanted.slot;
    slot.coolDown = castTime;
    slot.bringsTroop = card->IsTroopCard();
    // Put back before the slot is dealt anew, so there is a card to deal whatever the deck's size.
    // With five waiting, it is dealt again at the fifth card played after it.
    side.nextCards.push_back(played);
    side.tally.playedCards.push_back(played.cardDefId);
    DealInto(slot, side);
    MarkUsableCards(team);   // with the mana that is left
    // Card, level and place are fixed now, because lastCard may change before the cast ends. In
    // both cases above lastCard.level belongs to the card that is played. The field belongs to
    // this match, so this outlives its callbacks.
    field->After(castTime, [this, team, card, level = side.lastCard.level, place = wanted.place] {
        Play(team, *card, level, place);
    });
}

// Spells give their bounds for team 1, in parts of the field's half size.
static Vec2 WithinBounds(Vec2 place, const SpellDef& spell, int team, Vec2 size) {
    // Mirrors x for team 0, clamps, and mirrors back. On a field 20 wide with x bounds of -1 to 0,
    // team 1 may aim from -10 to 0 and team 0 from 0 to 10: its aim at -4 becomes 4, is cut to 0
    // and stays 0.
    const Vec2 side(team == 1 ? 1 : -1, 1);
    return glm::clamp(place * side, spell.minTargetBounds * size / 2.0f,
                      spell.maxTargetBounds * size / 2.0f) *
           side;
}

// Runs when the cast time is over, so the mana is long paid. An unknown troop or spell does
// nothing.
void Match::Play(int team, const CardDef& card, int level, Vec2 place) {
    if (card.IsTroopCard()) {
        const PlayerSpawnInfo& spawn = Spawn(team);
        const Vec2 where =
            field->FreeLane(team, spawn.lowestTrooperStartPosition, spawn.highestTrooperStartPosition);
        if (const auto troop = KivDefinition::LookupDefinition<TeamFighterDef>(card.typeDefId))
            field->SummonTroops(troop, level, team, where);
        return;
    }
    const auto spell = KivDefinition::LookupDefinition<SpellDef>(card.typeDefId);
    if (!spell) return;
    MatchEffect effect = MatchEffect::Of(*spell, level);
    effect.team = team;
    // A spell that is not targetable keeps the place as given.
    effect.place = spell->targetable ? WithinBounds(place, *spell, team, field->Size()) : place;
    effect.Run(*field);
    // Step clears this list at its start, so a cast is told in one step.
    sides[size_t(team)].casts.push_back({effect.place, spell->id});
}

void Match::UseWantedAbility(int team) {
    MatchSide& side = sides[size_t(team)];
    MatchUnit* hero = field->FindOf(team, UnitType::Ruvududo);
    // While the hero rushes, wishes stay in the list and wait.
    if (side.wantedAbilities.empty() || (hero && hero->rush)) return;   // which lasts a moment
    AbilitySlot& slot = side.abilities[size_t(side.wantedAbilities.front())];
    // Taken out before the checks: an ability that cannot be used is forgotten, not tried again.
    side.wantedAbilities.erase(side.wantedAbilities.begin());
    if (!hero) return;
    // When the field declines the use, there is no cooldown and no entry in the tally.
    if (!slot.canUse || !field->Use(*hero, slot, field->Find(hero->chosenTargetId))) return;
    side.tally.usedAbilities.push_back(slot.def->id);
    side.tally.ultimates += slot.def->isUltimate;
    slot.coolDown = slot.def->coolDown;
    slot.canUse = false;
}

// Whoever is ahead in it has won; at the same is a draw.
static int WinnerBy(auto first, auto second) { return first == second ? -1 : first > second ? 0 : 1; }

// The one that fell first decides, whoever else falls or leaves while the players see its end.
std::optional<int> Match::WinnerByCastle() const {
    // The times are handed over swapped, as the longer one belongs to the castle that fell first.
    // With 0.5 and 0, team 0 fell first and team 1 wins. Both grow by the same STEP, so the order
    // holds, and two that fall in one step stay equal: a draw.
    const float first = sides[0].sinceCastleFell, second = sides[1].sinceCastleFell;
    if (!castleDecides.value_or(rules.engineDeathVictory) || (first == 0 && second == 0)) return {};
    return WinnerBy(second, first);
}

void Match::CountDeaths() {
    // Asked before the times grow, so the blow that fells the castle is still recorded, while
    // later deaths leave it alone.
    const bool wasDecided = WinnerByCastle().has_value();
    for (const int team : {0, 1}) {
        if (!field->FindOf(team, UnitType::Engine)) sides[size_t(team)].sinceCastleFell += STEP;
    }
    for (const auto& unit : field->Units()) {
        // Troops cost no lives. This relies on a dead unit being listed in one step only, or it
        // would be counted again.
        if (!unit->dead || unit->Is(UnitType::TeamFighter)) continue;
        if (!wasDecided) lastBlow = unit->hurtBy;
        if (unit->Is(UnitType::Engine)) continue;
        MatchSide& side = sides[size_t(unit->team)];
        --side.lives;
        ++side.deaths;
        side.respawnIn = rules.ruvududoRespawn;
    }
}

// Credits each blow to the opponent of the unit that took it.
void Match::CountBlows() {
    for (const auto& unit : field->Units()) {
        ChallengeTally& tally = sides[size_t(1 - unit->team)].tally;
        // Reset while it is counted, so one fall counts once.
        tally.ultimateKnockOuts += std::exchange(unit->fellToUltimate, false);
        if (unit->Is(UnitType::Ruvududo))
            tally.heroDamage += unit->damageTaken;
        else if (unit->Is(UnitType::Engine))
            tally.castleDamage += unit->damageTaken;
        else
            tally.troopKnockOuts += unit->dead && unit->damageTaken > 0;
    }
}

bool Match::HasRazedCastle(int team) const { return Side(1 - team).sinceCastleFell >= CASTLE_FALL_SECONDS; }

MatchOutcome Match::OutcomeFor(int team) const {
    const MatchSide &side = Side(team), &other = Side(1 - team);
    // Without a result, whoever asks is taken to leave now and loses, unless a fallen castle has
    // settled it. A winner of -1 makes both won and lost false.
    const int winner = result ? result->winningTeam : WinnerByCastle().value_or(1 - team);
    return {.mode = setup.mode,
            .won = winner == team,
            .lost = winner == 1 - team,
            .knockOuts = other.deaths,
            .deaths = side.deaths,
            .razedCastle = HasRazedCastle(team),
            .opponentTrophies = other.player.trophies,
            .heroCardId = side.player.hero.cardDefId,
            .livesLeft = side.lives,
            .tally = side.tally,
            .seconds = playedSeconds,
            .reachedOvertime = result ? result->reachedOvertime : phase == eGameState::Overtime};
}

void Match::Change(const MatchChange& change) {
    if (!IsPlaying()) return;
    const float length = phase == eGameState::Match ? rules.matchLength : rules.overtimeLength;
    // Negative means unchanged. With a matchLength of 180, 30 seconds left set the clock to 150; 0
    // left lets Judge end the phase in the next step.
    if (change.timeLeft >= 0) phaseSeconds = std::max(length - change.timeLeft, 0.0f);
    if (change.castleDecides) castleDecides = change.castleDecides;
    const int team = change.team == 0 ? 0 : 1;
    if (MatchSide& side = sides[size_t(team)]; change.lives > 0) {
        side.lives = change.lives;
        // Keeps knock-outs in line with lives: with 3 by the rules and 1 left, the side counts 2
        // deaths.
        side.deaths = rules.heroLives - change.lives;
    }
    for (const auto& [type, share] :
         {std::pair(UnitType::Ruvududo, change.health), {UnitType::Engine, change.castle}}) {
        // A negative share leaves the unit alone, as does a hero who is not on the field.
        MatchUnit* unit = share >= 0 ? field->FindOf(team, type) : nullptr;
        if (!unit) continue;
        unit->health = unit->maxHealth * std::min(share, 1.0f);
        // Zero health alone is not a death here: the unit is killed in the next step.
        if (share == 0) doomed.push_back(unit->id);
    }
}

// Asks in order of weight: castle, lives, then knock-outs and time.
void Match::Judge() {
    if (const auto byCastle = WinnerByCastle()) {
        if (HasRazedCastle(0) || HasRazedCastle(1)) Finish(*byCastle, false);
        // While the castle's fall is still shown, neither lives nor the clock may end the match
        // another way.
        return;
    }
    const bool lives[] = {sides[0].lives > 0, sides[1].lives > 0};
    // true is greater than false, so the side with lives left wins; if both lost their last one in
    // this step, it is a draw.
    if (!(lives[0] && lives[1])) return Finish(WinnerBy(lives[0], lives[1]), false);

    // Swapped, as the deaths of one side are the knock-outs of the other: with 1 death against 2,
    // team 0 is ahead.
    const int ahead = WinnerBy(sides[1].deaths, sides[0].deaths);   // in knock-outs
    if (phase == eGameState::Match && phaseSeconds >= rules.matchLength) {
        if (ahead >= 0) return Finish(ahead, true);
        Enter(eGameState::Overtime);
        // This step's time was added before Judge ran, so the new phase gets its first step here.
        phaseSeconds = STEP;
        field->RestartClock();
    } else if (phase == eGameState::Overtime && ahead >= 0) {
        // Overtime starts level, so the next hero to fall decides at once, with no wait for the
        // time limit.
        Finish(ahead, false);
    } else if (phase == eGameState::Overtime && phaseSeconds >= rules.overtimeLength) {
        Finish(-1, true);
    }
}

void Match::Finish(int winningTeam, bool timeLimitReached) {
    // Must be made before Enter, which replaces the phase that reachedOvertime is read from.
    result = MatchResult{winningTeam, timeLimitReached, phase == eGameState::Overtime,
                         lastBlow,    playedSeconds,    {}};
    Enter(eGameState::PostMatch);
    phaseSeconds = STEP;
    for (MatchSide& side : sides) {   // nothing shines any more
        for (CardSlot& slot : side.cards) slot.canUse = slot.canQueue = false;
        for (AbilitySlot& slot : side.abilities) slot.canUse = false;
    }
}

void Match::SetReady(int team, bool isReady) { sides[size_t(team)].isReady = isReady; }

// Clients may send anything.
static bool IsFinite(Vec2 place) { return std::isfinite(place.x) && std::isfinite(place.y); }

void Match::MoveHero(int team, Vec2 place) {
    MatchUnit* hero = field->FindOf(team, UnitType::Ruvududo);
    // Asked before the clamp, as a NaN fails each comparison and could pass through it.
    if (!hero || !IsPlaying() || !IsFinite(place)) return;
    const Vec2 most = field->Size() / 2.0f;
    sides[size_t(team)].walks |= !hero->walkTo;   // not each time while the finger drags
    hero->walkTo = glm::clamp(place, -most, most);
    // A walk and a target exclude each other: this order drops the target, and ChooseTarget drops
    // the walk.
    hero->chosenTargetId = 0;
}

void Match::ChooseTarget(int team, int unitId) {
    MatchUnit *hero = field->FindOf(team, UnitType::Ruvududo), *target = field->Find(unitId);
    if (!hero || !target || !IsPlaying() || !hero->CanAttack(*target)) return;
    // Choosing the same target again is no new order, so the hero does not answer it.
    sides[size_t(team)].aims |= hero->chosenTargetId != unitId;
    hero->chosenTargetId = unitId;
    hero->walkTo.reset();
}

void Match::UseCard(int team, int slot, Vec2 place) {
    MatchSide& side = sides[size_t(team)];
    if (!IsPlaying() || slot < 0 || slot >= int(side.cards.size()) || !IsFinite(place)) return;
    const Vec2 most = field->Size() / 2.0f;
    // A slot has one wish at most. A new one replaces the old and goes to the end, behind those
    // for other slots.
    std::erase_if(side.wantedCards, [slot](auto& wanted) { return wanted.slot == slot; });
    side.wantedCards.push_back({slot, glm::clamp(place, -most, most)});
}

void Match::UseAbility(int team, int slot) {
    auto& wanted = sides[size_t(team)].wantedAbilities;
    // A slot already waiting keeps its place in the order.
    if (IsPlaying() && slot >= 0 && slot < 3 && !Contains(wanted, slot)) wanted.push_back(slot);
}

void Match::ShowEmote(int team, int emoteDefId) {
    MatchSide& side = sides[size_t(team)];
    // Computer players may show any emote, humans the ones they own. Of several in one step the
    // last is shown.
    if (side.player.type == ePlayerType::AI || Contains(side.player.emotes, emoteDefId))
        side.wantedEmote = emoteDefId;
}

void Match::CloseTips() {
    // Leaves the change of phase to the next Step by moving the clock to the end of the tips. One
    // call closes them for both sides.
    if (phase == eGameState::TutorialTips) phaseSeconds = std::max(phaseSeconds, rules.tutorialTipTime);
}

void Match::GiveUp(int team) {
    // Works in any phase, but not once there is a result, so leaving after the end changes
    // nothing.
    if (!result) Finish(1 - team, false);
}

void Match::SetRetaliates(int team, bool retaliates) {
    // Stored with the player as well, because PlaceHero reads it there for the next hero.
    sides[size_t(team)].player.retaliates = retaliates;
    if (MatchUnit* hero = field->FindOf(team, UnitType::Ruvududo)) hero->retaliates = retaliates;
}
