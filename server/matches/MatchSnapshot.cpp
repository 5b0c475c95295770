/*
 * Turns the state of a match into one update for one viewer. Describe empties the lists of the
 * update, then goes through units, traces, sides, projectiles and props; static helpers fill the
 * larger entries in place. The match itself is only read. The viewer matters only for units that a
 * status hides, and the wish to introduce only for the marks of what is new. Data about the end is
 * added only once the match has a result.
 */
#include "server/matches/MatchSnapshot.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "net/match/MatchUpdate.hpp"
#include "server/matches/Match.hpp"

// So long the creation is repeated: a snapshot may come too early for a game, or get lost.
constexpr float NEW_SECONDS = 1;

// Places in a match are flat, with the depth of the field in y. The update has three dimensions,
// so the depth goes to z and the height is 0: (3, 2) becomes (3, 0, 2).
static Vec3 OnGround(Vec2 place) { return {place.x, 0, place.y}; }

static void DescribeUnit(const Match& match, const MatchUnit& unit, int viewer, bool introduce,
                         MatchUpdate::Unit& sent) {
    sent.unitId = uint32_t(unit.id);
    auto& state = sent.serializedState;
    state.createFrame = introduce || unit.age < NEW_SECONDS;
    // Nothing is compared with an earlier snapshot: these marks are set each time, so that no
    // snapshot leans on one that got lost.
    state.positionChanged = state.animChanged = state.additiveAnimationChanged = state.curHealthChanged =
        state.maxHealthChanged = true;
    sent.unitDefID = unit.def->id;
    sent.level = unit.level;
    sent.unitType = unit.def->GetUnitType();
    sent.teamId = unit.team;
    sent.skinDefId = unit.skinDefId;
    sent.isDead = unit.dead && match.IsPlaying();   // games play the last knock-out themselves
    const StatusChanges changes = unit.Changes();
    // A status hides a unit from the other side only: if one of team 0 is hidden, viewer 0 still
    // gets true here and viewer 1 gets false.
    sent.visible = sent.targettable = !changes.hides || unit.team == viewer;
    // A rider counts as intangible too, in line with MatchUnit::CanBeMet, by which nobody reaches
    // it.
    sent.intangible = changes.passes || unit.mountId != 0;
    sent.transmutated = changes.changes;
    sent.isClone = unit.isClone;
    sent.isAttached = unit.mountId != 0;
    sent.parentId = uint32_t(unit.mountId);
    sent.attachOffset = Vec3(unit.seat, 0);
    sent.canMove = !changes.Holds();
    // The choice of a target is kept by the hero that made it, so the field is searched for heroes
    // that chose this unit. Both marks can be set at once, one by each team.
    for (const auto& hero : match.Field().Units()) {
        if (!hero->Is(UnitType::Ruvududo) || hero->chosenTargetId != unit.id) continue;
        (hero->team == 0 ? sent.teamOneRuvududoTarget : sent.teamTwoRuvududoTarget) = true;
    }
    if (unit.Is(UnitType::Engine)) {   // its gate opens for the next troop
        // Finds the shortest cooldown still running among the slots that bring troops. With 4, 0
        // and 2.5 seconds, the first sets 4, the second is skipped because it has run out, and the
        // third lowers it to 2.5. hasSpawnTime also tells whether there is a time to compare with
        // yet, so the entry must come in fresh.
        for (const CardSlot& slot : match.Side(unit.team).cards) {
            if (!slot.bringsTroop || slot.coolDown <= 0 ||
                (state.hasSpawnTime && slot.coolDown > sent.timeUntilNextSpawn))
                continue;
            state.hasSpawnTime = true;
            sent.timeUntilNextSpawn = slot.coolDown;
        }
    }
    sent.isAutoHealing = unit.recovers;
    sent.facing = unit.facing;
    sent.position = OnGround(unit.position);
    sent.velocity = match.IsPlaying() ? OnGround(unit.velocity) : Vec3(0);
    // When the match is not being played, the unit is sent as standing still: no velocity, and its
    // own position as the destination. The position must therefore be filled in before this.
    sent.moveDestination = match.IsPlaying() ? OnGround(unit.destination) : sent.position;
    if (unit.Is(UnitType::Ruvududo) && unit.walkTo) {
        state.hasRuvududoDestination = sent.ruvududoMovingTowardsDestination = true;
        sent.ruvududoDestination = OnGround(*unit.walkTo);
    }
    sent.animationId = unit.animation;
    sent.animationTimestamp = unit.animationStart;
    sent.animationSpeed = 1;
    sent.additiveAnimationId = unit.AddedPose();
    sent.curHealth = unit.health;
    sent.maxHealth = unit.maxHealth;
    sent.previousHealth = unit.previousHealth;
    sent.hitFrame = unit.damageTaken > 0;
    // Rounded up, so that a small blow still shows: 0.2 is sent as 1, and a hit frame never comes
    // with a damage of 0. The field has 16 bits, hence the upper limit.
    sent.damageTaken = uint16_t(std::clamp(std::ceil(unit.damageTaken), 0.0f, 65535.0f));
    sent.lastDamageData = unit.hurtBy;
    sent.healFrame = unit.healed >= 1;
    // Healing is cut off instead of rounded up, which fits the limit of 1 above: 0.6 gives no heal
    // frame and 0, and 1.7 gives a heal frame and 1.
    sent.damageHealed = uint16_t(std::min(unit.healed, 65535.0f));
    sent.manaGiven = uint16_t(unit.manaGiven);
    // Asks the whole number that is sent, not the unit's own: 0.7 mana becomes 0 and sets no mark.
    sent.manaFrame = sent.manaGiven > 0;
    for (const UnitStatus& status : unit.statuses) {
        sent.statusEffects.push_back({status.def->id, status.since, status.age, status.seconds});
    }
}

static void DescribeSide(const MatchSide& side, int team, MatchUpdate::PlayerInfo& sent) {
    sent.playerId = side.player.id;
    sent.teamId = team;
    // Card and ability of the same index go out together, so a side needs at least as many ability
    // slots as card slots.
    for (size_t i = 0; i < side.cards.size(); ++i) {
        const CardSlot& slot = side.cards[i];
        sent.tfSpawnData[i] = {.slotIndex = i,
                               .cooldown = slot.coolDown,
                               .defId = slot.card.cardDefId,
                               .canUse = slot.canUse,
                               .canQueue = slot.canQueue,
                               .useNumber = slot.useNumber};
        const AbilitySlot& ability = side.abilities[i];
        sent.abilityData[i] = {.slotIndex = i,
                               .defId = ability.def ? uint32_t(ability.def->id) : 0,
                               .cooldown = ability.coolDown,
                               .canUse = ability.canUse};
    }
    sent.respawnCountdown = side.respawnIn;
    sent.mana = side.mana;
    sent.lastCardUsedDefId = side.lastCard ? uint32_t(side.lastCard.cardDefId) : 0;
    // The absence of a card is told in two ways: no last card is sent as 0, but no next card as
    // MatchCard::NONE.
    sent.nextCardDefId = side.nextCards.empty() ? MatchCard::NONE : side.nextCards.front().cardDefId;
    sent.deaths = side.deaths;
    sent.heroLivesLeft = std::max(side.lives, 0);
    sent.manaOfLastTroop = uint32_t(side.manaOfLastTroop);
    sent.moveFrame = side.saysMove;
    sent.attackFrame = side.saysAttack;
    for (const MatchSide::Cast& cast : side.casts)
        sent.castSpells.push_back({OnGround(cast.place), uint8_t(cast.spellDefId)});
}

static void DescribeProjectile(const MatchProjectile& projectile, bool introduce,
                               MatchUpdate::Projectile& sent) {
    sent.id = uint32_t(projectile.id);
    sent.createFrame = introduce || projectile.age < NEW_SECONDS;
    sent.defId = projectile.def->id;
    sent.teamId = projectile.effect.team;
    sent.facingDirection = projectile.facing;
    sent.ownerId = uint32_t(projectile.effect.userId);
    sent.spawnBone = projectile.fromHand ? eSkelBoneType::Ranged_Point_0 : eSkelBoneType::None;
    sent.flightTime = projectile.flightTime;
    sent.position = projectile.position;
    sent.destination = projectile.destination;
    sent.velocity = projectile.velocity;
}

// The result is read without a check, so this may be called only when the match has one.
static void DescribeEnd(const Match& match, MatchUpdate::MatchEndData& end) {
    const MatchResult& result = *match.result;
    end.gameMode = match.Setup().mode;
    end.killedByDamageData = result.killedBy;
    end.winningTeam = result.winningTeam;
    // Needs both a winner and time left: if team 1 wins because the time is up, this is false.
    end.finalKO = result.winningTeam >= 0 && !result.timeLimitReached;   // who loses the castle falls with it
    end.timeLimitReached = result.timeLimitReached;
    for (const int team : {0, 1}) {
        // The count sent with a team is that of the other side's deaths: team 0 gets the deaths of
        // side 1.
        const MatchPlayer& player = match.Side(team).player;
        (team == 0 ? end.Team0Data : end.Team1Data) =
            MatchUpdate::MatchEndTeamData{team, player.id, uint32_t(match.Side(1 - team).deaths),
                                          result.trophies[size_t(team)], player.type};
    }
}

void Describe(const Match& match, int viewer, bool introduce, MatchUpdate& update) {
    update.gameState = match.Phase();
    update.stateTime = match.PhaseSeconds();
    // The update may have been used before. All that follows only appends, so old entries would
    // otherwise be sent again, and an old end would stay in a match that has none.
    update.units.clear();
    update.playerInfos.clear();
    update.projectiles.clear();
    update.projectileDeathPositions.clear();
    update.props.clear();
    update.traces.clear();
    update.emotes.clear();
    update.matchEndData.reset();
    const Battlefield& field = match.Field();
    for (const auto& unit : field.Units())
        DescribeUnit(match, *unit, viewer, introduce, update.units.emplace_back());
    for (const Battlefield::Trace& trace : field.traces)
        update.traces.push_back({Vec3(0), uint32_t(trace.attackerId), uint32_t(trace.defenderId)});
    for (const int team : {0, 1}) {
        const MatchSide& side = match.Side(team);
        DescribeSide(side, team, update.playerInfos.emplace_back());
        if (side.emote >= 0) update.emotes.push_back({uint32_t(team), uint32_t(side.emote)});
    }
    for (const MatchProjectile& projectile : field.Projectiles())
        DescribeProjectile(projectile, introduce, update.projectiles.emplace_back());
    for (const MatchProjectile& projectile : field.Landed()) {
        update.projectileDeathPositions.push_back({uint32_t(projectile.id), projectile.position});
    }
    for (const MatchProp& prop : field.Props()) {
        // Props follow the same rule as units and projectiles: at an age of 0.5 seconds a prop is
        // new in any case, at 3 seconds only when it is introduced.
        const bool isNew = introduce || prop.age < NEW_SECONDS;
        update.props.push_back({uint32_t(prop.id), isNew, false, OnGround(prop.position), prop.team,
                                prop.facing, prop.defId, uint32_t(prop.ownerId)});
    }
    if (match.result) DescribeEnd(match, update.matchEndData.emplace());
}
