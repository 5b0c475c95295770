/*
 * Plays one battle in fixed steps of STEP seconds. Step runs the delayed actions that are due,
 * lets each living unit act, keeps units apart, and then moves projectiles, riders and props. A
 * unit's turn ends in walking, idling or Use, which freezes an effect and hands it to After; when
 * it runs, Hurt, Heal, Give, Launch and Place change the field. Anything that outlasts a step
 * refers to units by id and looks them up with Find, because a dead unit is erased at the start of
 * the next step. What happened adds up in the units, landed and traces until ForgetStep clears it.
 */
#include "server/matches/Battlefield.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/PropDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"

constexpr float ABILITY_REACH = 0.5f;   // farther than the attacks of the same unit
constexpr float BETWEEN_HITS = 0.1f;    // seconds, of attacks that hit more than once
constexpr float STATUS_TICK = 0.5f;     // seconds, unless the definition says otherwise
constexpr float FOLLOW_GAP = 0.6f;      // to the friend whom a helper follows
constexpr float NEARLY_THERE = 1.2f;
constexpr float SIDE_STEP = 2.4f;     // at most, to get into line with the target
constexpr float LANE_WIDTH = 0.45f;   // to each side
constexpr float SHOOT_HEIGHT = 0.6f;
constexpr float HAND_AHEAD = 0.45f;
constexpr float GRAVITY = 9.8f;      // of projectiles that fly in an arc
constexpr float CLOCK_RANGE = 100;   // animation stamps must not get longer

int ShortIds::Take(float now) {
    for (int tries = 0; tries < 255; ++tries) {
        // Goes round from 1 to 255, so 255 is followed by 1 and an id that was just freed is
        // reused as late as possible. 0 is never given out and means none.
        last = last % 255 + 1;
        if (freeFrom[size_t(last)] > now) continue;
        // Infinity keeps the id taken for any later moment, until this entry is lowered again.
        freeFrom[size_t(last)] = HUGE_VALF;
        return last;
    }
    return 0;
}

Battlefield::Battlefield(const BattleDefsFile& rules, Vec2 size, uint32_t seed)
    : random(seed), rules(rules), size(size) {}

// Belongs between two steps, once the results have been read. Step does not clear these sums, so
// without this call the damage of several steps would add up.
void Battlefield::ForgetStep() {
    for (const auto& unit : units) {
        unit->previousHealth = unit->health;
        unit->damageTaken = unit->healed = unit->manaGiven = 0;
        unit->hurtBy.Reset();
    }
    landed.clear();
    traces.clear();
}

// Only stamps of animations and statuses are measured by clock, so all of them go back with it; an
// old stamp would lie in the future. time goes on, because delayed actions and freed ids depend on
// it.
void Battlefield::RestartClock() {
    clock = 0;
    for (const auto& unit : units) {
        unit->animationStart = 0;
        for (UnitStatus& status : unit->statuses) status.since = 0;
    }
}

void Battlefield::Step() {
    time += STEP;
    clock += STEP;
    // The dead are removed here and not when they fall, so they can still be seen after the step
    // that killed them, and pointers to them hold until its end.
    std::erase_if(units, [this](const auto& unit) {
        if (unit->dead) unitIds.Free(unit->id, time);
        return unit->dead;
    });
    for (size_t i = 0; i < later.size();) {
        if (later[i].at > time) {
            ++i;
            continue;
        }
        // Moved out and erased before it runs, since an action that calls After may move the whole
        // vector. New ones land at the end and are reached by this same loop, so one without delay
        // still runs in this step.
        const auto action = std::move(later[i].action);   // it may add others
        later.erase(later.begin() + ptrdiff_t(i));
        action();
    }
    // Counted by index because Summon may grow the vector. A unit summoned here acts in this same
    // step.
    for (size_t i = 0; i < units.size(); ++i) {   // they may summon others
        units[i]->age += STEP;
        if (!units[i]->dead) Act(*units[i]);
    }
    // Riders come after this and after all walking, so that they sit where their mounts have ended
    // up.
    KeepApart();
    MoveProjectiles();
    for (const auto& unit : units)
        if (unit->mountId != 0) Ride(*unit);
    std::erase_if(props, [this](MatchProp& prop) {
        prop.age += STEP;
        if (prop.age < prop.seconds) return false;
        propIds.Free(prop.id, time);
        return true;
    });
}

// Gives null when all ids are in use. team has to be 0 or 1: it picks the bonus here, and
// elsewhere 1 - team is the enemy.
MatchUnit* Battlefield::Summon(const Ptr<UnitDef>& def, int level, int team, Vec2 position) {
    const int id = unitIds.Take(time);
    if (id == 0) return nullptr;
    MatchUnit& unit = *units.emplace_back(std::make_unique<MatchUnit>());
    unit.id = id;
    unit.def = def;
    unit.level = level;
    unit.team = team;
    unit.position = unit.destination = def->fixedPosition ? position : Within(position, *def);
    // The middle of the field is at x = 0, and units look towards it.
    unit.facing = position.x > 0 ? eUnitFacingDirection::Left : eUnitFacingDirection::Right;
    const SideBonus& bonus = bonuses[size_t(team)];
    unit.bonus = unit.Is(UnitType::Ruvududo) ? bonus.hero
                 : unit.Is(UnitType::Engine) ? bonus.castle
                                             : bonus.troops;
    unit.health = unit.maxHealth = unit.previousHealth = unit.Get(Attrib::Health);
    unit.animationStart = std::fmod(clock, CLOCK_RANGE);
    for (const int abilityId : def->abilityDefIds) {
        const auto ability = KivDefinition::LookupDefinition<AbilityDef>(abilityId);
        // Abilities that the player starts are not kept with the unit. The others keep their
        // order, which matters because UseTrick leaves out the first one.
        if (!ability || ability->activatedFromUi) continue;
        const MatchEffect effect = MatchEffect::Of(*ability, level);
        if (effect.script == "Carry")
            Mount(unit, effect);
        else
            unit.abilities.push_back({ability, effect});
    }
    return &unit;
}

void Battlefield::SummonTroops(const Ptr<TeamFighterDef>& def, int level, int team, Vec2 position) {
    const int count = def->Count(level);
    const Vec2 apart(0, 2.2f * def->radialSize / AS_SEEN.y), row = apart * float(count - 1);
    // The whole row stands on the field.
    const Vec2 last = Within(Within(position - row / 2.0f, *def) + row, *def);
    // The row is centred on position: three units with 1 between them around y = 0 have a row of
    // 2, last is at y = 1, and they stand at 1, 0 and -1.
    for (int i = 0; i < count; ++i) Summon(def, level, team, last - apart * float(i));
}

MatchUnit* Battlefield::Find(int id) {
    for (const auto& unit : units) {
        // A unit that fell in this step is still in the list but is not found any more, so actions
        // aimed at it come to nothing.
        if (unit->id == id && !unit->dead) return unit.get();
    }
    return nullptr;
}

MatchUnit* Battlefield::FindOf(int team, UnitType type) {
    for (const auto& unit : units) {
        if (unit->team == team && !unit->dead && unit->Is(type)) return unit.get();
    }
    return nullptr;
}

MatchUnit* Battlefield::Nearest(const MatchUnit& from, float mostGap) {
    MatchUnit* nearest = nullptr;
    for (const auto& unit : units) {
        if (!from.CanAttack(*unit)) continue;
        const float gap = Gap(from, *unit);
        if (gap > mostGap) continue;
        // The limit shrinks to the best gap so far. A gap equal to it still counts, so of two
        // units equally near the later one wins.
        mostGap = gap;
        nearest = unit.get();
    }
    return nearest;
}

void Battlefield::Act(MatchUnit& unit) {
    FeelStatuses(unit);
    // A status may have killed it just now. The changes are read only after this, when expired
    // statuses are gone.
    if (unit.dead) return;
    if (unit.Is(UnitType::Ruvududo)) Recover(unit);
    const StatusChanges changes = unit.Changes();
    for (UnitAbility& ability : unit.abilities)
        ability.coolDown = std::max(ability.coolDown - STEP * changes.rate, 0.0f);
    unit.busy = std::max(unit.busy - STEP * changes.rate, 0.0f);
    // Statuses, cool-downs and busy have run on for a rider; only moving and fighting are left out
    // here.
    if (unit.mountId != 0) return;   // its turn comes when everybody has moved
    // A rush goes on even when the unit is held; only its pose changes then.
    if (unit.rush) {
        if (changes.Holds()) Show(unit, unit.HeldPose());
        return Run(unit);
    }
    unit.velocity = Vec2(0);
    unit.destination = unit.position;
    if (changes.Holds()) return Show(unit, unit.HeldPose());
    // The player need not wait for the end of a blow that has hit already.
    if (unit.walkTo && unit.busy < unit.mayLeaveAt) unit.busy = 0;
    // Tricks are tried only when nothing else is under way, and go before walking and ordinary
    // attacks.
    if (unit.busy > 0 || UseTrick(unit)) return;
    if (unit.walkTo) unit.foeId = 0;
    if (unit.Is(UnitType::Ruvududo))
        ActAsHero(unit);
    else if (unit.def->targetType == eUnitTargettingType::FriendlyHero)
        ActAsHelper(unit);
    else
        ActAsTroop(unit);
}

void Battlefield::Recover(MatchUnit& hero) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    hero.sinceHurt += STEP;
    hero.recovers = rules.regenerationAmountPerSecond > 0 && hero.sinceHurt >= rules.regenerationDelay &&
                    hero.health < hero.maxHealth;
    if (!hero.recovers) return;
    const float amount =
        rules.regenerationAmountPerSecond * (1 + rules.regenerationLevelModifier * float(hero.level - 1));
    const bool isPercent = rules.regenerationType == eRegenerationType::REGEN_Percent;
    // At level 3, with 2 per second and a modifier of 0.1, this is 2.4 per second, or 12 for a
    // percentage of 500 health. It does not go through Heal, so it is not counted in healed.
    hero.health =
        std::min(hero.health + amount * STEP * (isPercent ? hero.maxHealth / 100 : 1), hero.maxHealth);
}

void Battlefield::ActAsHero(MatchUnit& unit) {
    MatchUnit* chosen = Find(unit.chosenTargetId);
    // The chosen target goes before an order to walk, and that before enemies nearby. When the
    // target is dead or cannot be attacked, the next rule applies.
    if (chosen && unit.CanAttack(*chosen)) return Approach(unit, *chosen);
    if (unit.walkTo) {
        const bool isNear = glm::distance(unit.position, *unit.walkTo) < NEARLY_THERE;
        // Somebody stands there already, and has to be fought.
        const bool isTaken = isNear && Nearest(unit, unit.Get(Attrib::AutoAttackRange));
        if (!isTaken && WalkTo(unit, *unit.walkTo)) return;
        // Reached when somebody holds the place or WalkTo has nothing more to do; an order left
        // standing would be tried again in every step.
        unit.walkTo.reset();
    }
    MatchUnit* enemy = unit.retaliates ? Nearest(unit, unit.Get(Attrib::EngageDistance)) : nullptr;
    if (enemy) return Approach(unit, *enemy);
    unit.foeId = 0;
    Show(unit, eRiridArivationType::Idle);
}

void Battlefield::ActAsTroop(MatchUnit& unit) {
    if (MatchUnit* target = TargetOf(unit)) return Approach(unit, *target);
    Show(unit, eRiridArivationType::Idle);
}

// Stays with the hero, or with some troop until he is back.
void Battlefield::ActAsHelper(MatchUnit& unit) {
    // Only enemies in reach of its attack count, not those within EngageDistance, so the helper is
    // not drawn away from whom it follows.
    if (MatchUnit* enemy = Nearest(unit, unit.Get(Attrib::AutoAttackRange))) return Approach(unit, *enemy);
    MatchUnit* friendly = FindOf(unit.team, UnitType::Ruvududo);
    for (const auto& other : UnitsToMeet()) {
        if (friendly) break;
        if (other.get() != &unit && other->team == unit.team && other->def->MobileUnit())
            friendly = other.get();
    }
    if (friendly &&
        WalkTo(unit, friendly->position, friendly->def->radialSize + unit.def->radialSize + FOLLOW_GAP))
        return;
    Show(unit, eRiridArivationType::Idle);
}

bool Battlefield::UseTrick(MatchUnit& unit) {
    // The first ability is left to ordinary attacks. Of the others, the first that is ready and of
    // some use is taken.
    for (size_t i = 1; i < unit.abilities.size(); ++i) {
        UnitAbility& trick = unit.abilities[i];
        if (trick.coolDown > 0) continue;
        MatchUnit* target = nullptr;
        bool helps = false;
        if (trick.effect.script == "Self") {   // before a fight
            const MatchUnit* foe = TargetOf(unit);
            helps = foe && Gap(unit, *foe) <= trick.effect.distance;
        } else if (trick.effect.IsForFriends()) {
            for (const Hit& hit : UnitsIn(trick.effect, unit.position, unit.team)) {
                // The unit itself does not count: a healing trick waits for another mobile friend
                // who has lost health.
                helps |= hit.unit != &unit && hit.unit->health < hit.unit->maxHealth &&
                         hit.unit->def->MobileUnit();
            }
        } else {
            target = TargetOf(unit);
            helps = target && (Gap(unit, *target) <= trick.effect.distance ||
                               std::ranges::count(UnitsIn(trick.effect, unit.position, 1 - unit.team), target,
                                                  &Hit::unit) > 0);
        }
        if (!helps || !Use(unit, trick, target)) continue;
        // Use does not touch the cool-down, and a trick that it refuses stays ready.
        trick.coolDown = trick.def->coolDown;
        return true;
    }
    return false;
}

// The chosen one when the ability reaches so far, or else the nearest.
MatchUnit* Battlefield::TargetFor(const MatchUnit& unit, const UnitAbility& ability, MatchUnit* chosen) {
    const MatchEffect& effect = ability.effect;
    const float reach =
        std::max({effect.distance, effect.radius, unit.Get(Attrib::AutoAttackRange) + ABILITY_REACH});
    // With a distance of 0, a radius of 2 and an attack range of 1.8 the reach is 2.3. Null means
    // that nobody can be attacked within it.
    return chosen && unit.CanAttack(*chosen) && Gap(unit, *chosen) <= reach ? chosen : Nearest(unit, reach);
}

// As far as it steps aside for an ability that runs along a lane.
static Vec2 IntoLine(const MatchUnit& unit, Vec2 place) {
    // Lanes run along x, so only y has to match. A target 3 away in y is met with a step of 2.4;
    // the remaining 0.6 is still a hit when its radius is over 0.15, as the lane is 0.45 wide to
    // each side.
    return {0, std::clamp(place.y - unit.position.y, -SIDE_STEP, SIDE_STEP)};
}

bool Battlefield::CanUse(const MatchUnit& unit, const UnitAbility& ability) {
    if (unit.dead || unit.rush || unit.Changes().Holds()) return false;
    // No choice has to be passed: if a chosen target is in reach, the nearest one is too.
    return !ability.def->requireTargets || TargetFor(unit, ability, nullptr);
}

bool Battlefield::Use(MatchUnit& unit, const UnitAbility& used, MatchUnit* chosen) {
    if (!CanUse(unit, used)) return false;
    const AbilityDef& ability = *used.def;
    // A copy, fixed at the moment of use: the strength, side and place that the effect has when it
    // runs are those of now, whatever becomes of the unit meanwhile.
    MatchEffect effect = used.effect;
    const bool isForFriends = effect.IsForFriends();
    const MatchUnit* target = isForFriends ? nullptr : TargetFor(unit, used, chosen);
    if (ability.isAutoAttack || effect.script == "Charge") effect.damage += unit.Get(Attrib::Power);
    effect.damage *= unit.Changes().power;
    effect.team = unit.team;
    effect.userId = unit.id;
    effect.isUltimate = ability.isUltimate;
    effect.source = unit.AsSource();
    effect.place =
        isForFriends ? unit.position : unit.position + unit.Ahead() * std::max(effect.distance, 1.0f);
    // There may be no target when the ability does not require one; the effect then stays at least
    // 1 ahead of the unit, or around it when it is for friends.
    if (target) {
        effect.targetId = target->id;
        effect.place = target->position;
        unit.Face(target->position);
    }
    // An old order to walk would otherwise lead the unit away again from where the effect takes
    // it.
    if (effect.MovesUser()) unit.walkTo.reset();
    unit.velocity = Vec2(0);
    unit.destination = unit.position;
    const Vec2 aside = IntoLine(unit, effect.place);
    if (effect.RunsAlongLane() && std::fabs(aside.y) > 0.1f) Shove(unit, aside);
    unit.busy = effect.pose;
    // With a pose of 1 second and a wind-up of 0.4, the blow has hit once busy is below 0.6, and
    // Act lets the player walk off from then on. With 0 no other ability can be left early, as
    // busy does not fall below that.
    unit.mayLeaveAt = ability.isAutoAttack ? effect.pose - effect.windUp : 0;
    Show(unit, ability.useAnimation, true);
    if (effect.hold > 0) Hold(unit, effect);
    const int hits = ability.isAutoAttack ? std::max(int(unit.def->attackEvents), 1) : 1;
    for (int i = 0; i < hits; ++i) {
        // With a wind-up of 0.3 and three attack events the hits come at 0.3, 0.4 and 0.5 seconds,
        // each with the full effect. A user who has died by then does not hit any more.
        After(effect.windUp + float(i) * BETWEEN_HITS, [this, effect] {
            if (Find(effect.userId)) effect.Run(*this);
        });
    }
    return true;
}

// The moves of a trick in three parts. Whatever interrupts one of them ends them.
void Battlefield::Hold(MatchUnit& unit, const MatchEffect& effect) {
    using enum eRiridArivationType;
    // Each part begins only if the one before it is still shown. Once another animation has taken
    // its place, both delayed calls find the wrong one and do nothing.
    const auto goOn = [this, id = unit.id](eRiridArivationType from, eRiridArivationType to) {
        if (MatchUnit* user = Find(id); user && user->animation == from) Show(*user, to);
    };
    After(effect.windUp, [goOn] { goOn(Ability1_Start, Ability1_Idle); });
    After(effect.windUp + effect.hold, [goOn] { goOn(Ability1_Idle, Ability1_End); });
    unit.busy += effect.hold;
}

void Battlefield::After(float seconds, std::function<void()> action) {
    // Runs in the first step whose time reaches this moment. The action should keep ids instead of
    // pointers, as units may be erased until then.
    later.push_back({time + seconds, std::move(action)});
}

void Battlefield::Run(MatchUnit& unit) {
    Rush& rush = *unit.rush;
    unit.velocity = rush.velocity;
    // The end of the whole rush, not of this step.
    unit.destination = Within(unit.position + rush.velocity * rush.seconds, *unit.def);
    MoveBy(unit, rush.velocity * STEP);
    for (size_t i = 0; rush.effect.damage > 0 && i < units.size(); ++i) {
        MatchUnit& other = *units[i];
        if (other.team == unit.team || !other.CanBeMet() || Gap(unit, other) > 0.1f) continue;
        // The first enemy who loses health ends the rush, but the loop goes on, so others touched
        // in the same step are hurt too. One who loses nothing does not stop it.
        if (Hurt(other, rush.effect) > 0) rush.seconds = 0;
    }
    rush.seconds -= STEP;
    if (rush.seconds <= 0) unit.rush.reset();
}

void Battlefield::Show(MatchUnit& unit, eRiridArivationType animation, bool again) {
    // Called in each step for units that stand idle; a new stamp each time would hold the
    // animation at its beginning. A second blow passes again to start over.
    if (unit.animation == animation && !again) return;
    unit.animation = animation;
    unit.animationStart = std::fmod(clock, CLOCK_RANGE);
}

std::vector<Battlefield::Hit> Battlefield::UnitsIn(const MatchEffect& area, Vec2 middle, int team) {
    std::vector<Hit> hits;
    for (const auto& unit : UnitsToMeet()) {
        if (unit->team != team || (!area.IsForFriends() && !unit->CanBeHurt())) continue;
        // Measured from the edge of the unit. With a radius of 2, a fall-off of 1 down to a share
        // of 0.5, and a unit of radius 0.5 at distance 3, outside is 0.5 and the share is 0.75.
        // Without a fall-off the second case cannot be met, so nothing is divided by zero.
        const float outside = glm::distance(unit->position, middle) - unit->def->radialSize - area.radius;
        if (outside <= 0)
            hits.push_back({unit.get(), 1});
        else if (outside < area.fallOffRadius)
            hits.push_back({unit.get(), Lerp(1.0f, area.fallOffShare, outside / area.fallOffRadius)});
    }
    return hits;
}

std::vector<Battlefield::Hit> Battlefield::UnitsInLane(const MatchEffect& lane, Vec2 from, Vec2 ahead,
                                                       int team) {
    std::vector<Hit> hits;
    for (const auto& unit : UnitsToMeet()) {
        const Vec2 way = unit->position - from;
        // ahead has to be (1, 0) or (-1, 0), since only its x is used; along is then the distance
        // in front of from, and negative behind it.
        const float radius = unit->def->radialSize, along = way.x * ahead.x;
        if (unit->team == team && unit->CanBeHurt() && along > -radius && along < lane.distance + radius &&
            std::fabs(way.y) < LANE_WIDTH + radius)
            hits.push_back({unit.get(), 1});
    }
    return hits;
}

// Tells whom the ability would hit at this moment without changing anything. It finds the target
// as Use does, so the two have to change together.
std::vector<Battlefield::Hit> Battlefield::HitsOf(const MatchUnit& unit, const UnitAbility& ability,
                                                  MatchUnit* chosen) {
    const MatchUnit* target = TargetFor(unit, ability, chosen);
    if (!target) return {};
    const MatchEffect& effect = ability.effect;
    const int enemy = 1 - unit.team;
    if (!effect.RunsAlongLane())
        return UnitsIn(effect, effect.WorksAtTarget() ? target->position : unit.position, enemy);
    const Vec2 ahead(target->position.x < unit.position.x ? -1 : 1, 0);
    // Use first shoves the unit into line, so the lane is measured from where it will stand.
    return UnitsInLane(effect, unit.position + IntoLine(unit, target->position), ahead, enemy);
}

// Gives the health really lost, which is less than the damage when the unit dies of it, and 0 when
// it cannot be hurt.
float Battlefield::Hurt(MatchUnit& unit, const MatchEffect& effect, float share) {
    if (unit.dead || !unit.CanBeHurt()) return 0;
    Place(effect, effect.mark, unit.position);
    const float before = unit.health;
    float damage = effect.damage * share * rules.DamageRatio(effect.damageType, unit.def->armorType);
    // Small hits hardly count on armour.
    if (unit.def->armorType == eArmorTypes::Armored && damage > 0)
        damage *= damage / (damage + rules.defenseConstant);
    // On armour with a constant of 20, a damage of 20 has become 10 by now, and one of 180 has
    // become 162.
    Lose(unit, damage * unit.Changes().taken, effect.source);
    // After the damage, because Lose ends every sleep: given before, a sleep that comes with the
    // blow would be gone at once.
    if (!unit.dead) Give(unit, effect);
    unit.fellToUltimate = unit.dead && effect.isUltimate;
    return before - unit.health;
}

void Battlefield::Lose(MatchUnit& unit, float damage, const DamageData& source) {
    // A blow without damage wakes nobody and does not delay the recovery of a hero.
    if (damage <= 0) return;
    std::erase_if(unit.statuses, [](const UnitStatus& status) { return status.changes.sleeps; });
    unit.damageTaken += damage;
    unit.hurtBy = source;
    unit.sinceHurt = 0;
    unit.health = std::max(unit.health - damage, 0.0f);
    if (unit.health <= 0) Kill(unit);
}

void Battlefield::Kill(MatchUnit& unit) {
    // Only a mark; the unit stays in the list until the next step, so loops and references that
    // are in use now remain valid.
    unit.dead = true;
    unit.health = 0;
    unit.velocity = Vec2(0);
    unit.destination = unit.position;
}

void Battlefield::Heal(MatchUnit& unit, float amount) {
    if (unit.dead || !unit.def->MobileUnit()) return;   // nobody heals a castle
    // Cut to what is missing first, so that healed counts only health that was really gained.
    amount = std::min(amount, unit.maxHealth - unit.health);
    unit.health += amount;
    unit.healed += amount;
}

void Battlefield::Give(MatchUnit& unit, const MatchEffect& effect) {
    if (effect.status < 0) return;
    const auto def = KivDefinition::LookupDefinition<StatusEffectDef>(int(effect.status));
    if (!def || def->Immune(unit.def->GetUnitType())) return;
    const float seconds = effect.seconds > 0 ? effect.seconds : def->defaultDuration;
    // By its number: the server may have loaded the definitions anew since then.
    const auto isSame = [&](const UnitStatus& status) { return status.def->id == def->id; };
    const auto had = std::ranges::find_if(unit.statuses, isSame);
    const bool isRenewed = had != unit.statuses.end();
    // With 4 seconds left, a new one of 3 is ignored, while one of 4 or more replaces the old with
    // its own source and strength.
    if (isRenewed && had->seconds - had->age > seconds) return;   // it lasts longer already
    // Carried over so that renewal does not put off the next tick: a status renewed every 0.3
    // seconds with ticks of 0.5 would otherwise never work. It is read before the erase, which
    // makes had invalid.
    const float sinceTick = isRenewed ? had->sinceTick : 0;
    std::erase_if(unit.statuses, isSame);
    unit.statuses.push_back({.def = def,
                             .changes = StatusChanges::From(def->luaScript),
                             .source = effect.source,
                             .since = std::fmod(clock, CLOCK_RANGE),
                             .seconds = seconds,
                             .sinceTick = sinceTick});
}

void Battlefield::FeelStatuses(MatchUnit& unit) {
    float damage = 0, healing = 0;
    DamageData source;
    for (UnitStatus& status : unit.statuses) {
        status.age += STEP;
        status.sinceTick += STEP;
        const float interval = status.def->tickInterval > 0 ? status.def->tickInterval : STATUS_TICK;
        if (status.sinceTick < interval) continue;
        // The remainder is kept, so ticks do not drift when the interval is no multiple of STEP.
        // Damage and healing are per second: 10 with an interval of 0.5 gives 5 a tick.
        status.sinceTick -= interval;
        damage += status.changes.damage * interval;
        healing += status.changes.healing * interval;
        if (status.changes.damage > 0) source = status.source;
    }
    std::erase_if(unit.statuses, [](const UnitStatus& status) { return status.age >= status.seconds; });
    // Healing comes first and can save a unit: 5 health with 10 healed and 12 lost leaves 3, if
    // its maximum allows. Both wait for the end of the loop, because Lose may erase statuses.
    if (healing > 0) Heal(unit, healing);
    Lose(unit, damage * unit.Changes().taken, source);
}

// Gives the seconds until it lands, or 0 when the target was hit at once because there is no such
// projectile, no speed or no free id.
float Battlefield::Launch(const MatchEffect& effect, Vec2 from, Vec2 to) {
    const auto def = KivDefinition::LookupDefinition<ProjectileDef>(int(effect.projectile));
    const int id = def && def->speed > 0 ? projectileIds.Take(time) : 0;
    if (id == 0) {   // hits without being seen
        if (MatchUnit* target = Find(effect.targetId)) Hurt(*target, effect);
        return 0;
    }
    MatchProjectile& projectile = projectiles.emplace_back();
    projectile.id = id;
    projectile.def = def;
    projectile.effect = effect;
    const MatchUnit* user = Find(effect.userId);
    projectile.fromHand = user && user->position == from && user->mountId == 0;
    // From a standing user it starts a little in front, but at most half the way, so it cannot
    // begin behind a near target: over a distance of 0.6 it starts 0.3 ahead.
    if (projectile.fromHand) from += user->Ahead() * std::min(HAND_AHEAD, glm::distance(from, to) / 2);
    projectile.position = {from.x, SHOOT_HEIGHT + (user ? user->seat.y : 0), from.y};
    projectile.destination = {to.x, def->arcing ? 0 : SHOOT_HEIGHT, to.y};
    projectile.facing = to.x > from.x ? eUnitFacingDirection::Right : eUnitFacingDirection::Left;
    // At least one step, because MoveProjectiles divides by it.
    projectile.secondsLeft = projectile.flightTime = std::max(glm::distance(from, to) / def->speed, STEP);
    return projectile.flightTime;
}

void Battlefield::MoveProjectiles() {
    std::vector<MatchProjectile> landing;
    for (size_t i = 0; i < projectiles.size();) {
        MatchProjectile& projectile = projectiles[i];
        // The projectile follows its target while that can be hurt; after that it flies on to the
        // last known place.
        if (const MatchUnit* target = Find(projectile.effect.targetId); target && target->CanBeHurt()) {
            const Vec3 offset = target->facing == eUnitFacingDirection::Right
                                    ? target->def->projectilePersueOffset
                                    : target->def->leftProjectilePersueOffset;
            projectile.destination = Vec3(target->position.x, 0, target->position.y) + offset;
        }
        const Vec3 way = projectile.destination - projectile.position;
        const bool arcs = projectile.def->arcing;
        // A straight one keeps its speed, so its time depends on how far the target has moved. One
        // in an arc keeps the time from the launch and changes its speed instead.
        if (!arcs) projectile.secondsLeft = glm::length(way) / projectile.def->speed;
        // Lands instead of flying past, and keeps the division below away from zero.
        if (projectile.secondsLeft <= STEP) {
            landing.push_back(std::move(projectile));
            projectiles.erase(projectiles.begin() + ptrdiff_t(i));
            continue;
        }
        // Worked out anew in each step, which also makes the fall. Over level ground with 1 second
        // left and a multiplier of 1 it rises at 4.9; at half time, 1.225 up, the two parts are
        // -2.45 and 2.45, the top of the arc.
        projectile.velocity = way / projectile.secondsLeft;
        if (arcs)
            projectile.velocity.y +=
                GRAVITY * projectile.def->arcingGravityMultiplier * projectile.secondsLeft / 2;
        projectile.position += projectile.velocity * STEP;
        projectile.secondsLeft -= STEP;
        projectile.age += STEP;
        ++i;
    }
    for (MatchProjectile& projectile : landing) {
        projectileIds.Free(projectile.id, time);
        projectile.position = projectile.destination;
        const MatchEffect& effect = projectile.effect;
        const Vec2 place(projectile.position.x, projectile.position.z);
        // An area works around the landing place even when the target is gone; without a radius
        // only the target is hit, and nobody if it has died.
        if (effect.radius > 0) {
            for (const Hit& hit : UnitsIn(effect, place, 1 - effect.team)) Hurt(*hit.unit, effect, hit.share);
        } else if (MatchUnit* target = Find(effect.targetId)) {
            Hurt(*target, effect);
        }
    }
    // Kept for those who look at the step afterwards, with each position at its destination.
    landed = std::move(landing);
}

void Battlefield::Place(const MatchEffect& effect, float propId, Vec2 place) {
    const auto def = KivDefinition::LookupDefinition<PropDef>(int(propId));
    // An id is taken only for a prop that has a definition, since it comes back only when a prop's
    // time is over. Without a free one the prop is left out and the fight goes on unchanged.
    const int id = def ? propIds.Take(time) : 0;
    if (id == 0) return;
    const eUnitFacingDirection facing =
        effect.team == 0 ? eUnitFacingDirection::Left : eUnitFacingDirection::Right;
    // What a spell leaves there stays while it works; an ability's seconds are those of a state.
    const bool stays = propId == effect.prop && effect.userId == 0;
    // A prop that lasts 1 second by its definition stays for 6 under a spell of 6 seconds; a mark,
    // or the prop of a unit's ability, keeps to its 1.
    const float lifetime = stays ? std::max(def->lifetime, effect.seconds) : def->lifetime;
    props.push_back({id, def->id, effect.team, effect.userId, place, facing, 0, lifetime});
}
