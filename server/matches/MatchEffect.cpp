/*
 * Turns abilities and spells from the definitions into MatchEffects and carries them out on a
 * Battlefield. Both versions of Of fill in the numbers by name and level; Run then finds the
 * script in a table and calls it, at once or after a delay. A script acts immediately or leaves
 * later parts to the field's After. Those later parts hold a copy of the effect and the ids of
 * units, not pointers, and look each unit up again, since it may have gone by then.
 */
#include "server/matches/MatchEffect.hpp"
#include "definitions/AOEDef.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "server/matches/Battlefield.hpp"
#include <algorithm>

constexpr float LINE_RETURN = 0.5f;      // seconds until it comes back
constexpr float CHARGE_SPEED = 8;        // units a second
constexpr float BETWEEN_VISITS = 0.1f;   // seconds
constexpr float BURN_TICK = 0.5f;        // seconds
constexpr float PULL_SPEED = 2.5f;       // units a second
constexpr float LEAP_SECONDS = 0.4f;
constexpr float IDEA_SECONDS = 0.25f;    // from the sign above the strongest to their damage
constexpr float GUARD_DISTANCE = 1.6f;   // of those who are summoned, to each side

// How definitions call the numbers.
constexpr std::pair<std::string_view, float MatchEffect::*> NUMBERS[] = {
    {"damage", &MatchEffect::damage},   {"healing", &MatchEffect::healing},
    {"radius", &MatchEffect::radius},   {"distance", &MatchEffect::distance},
    {"speed", &MatchEffect::speed},     {"delay", &MatchEffect::delay},
    {"seconds", &MatchEffect::seconds}, {"share", &MatchEffect::share},
    {"count", &MatchEffect::count},     {"status", &MatchEffect::status},
    {"prop", &MatchEffect::prop},       {"projectile", &MatchEffect::projectile},
    {"troop", &MatchEffect::troop},     {"mark", &MatchEffect::mark},
    {"windUp", &MatchEffect::windUp},   {"pose", &MatchEffect::pose},
    {"hold", &MatchEffect::hold},       {"height", &MatchEffect::height},
    {"mana", &MatchEffect::mana}};

// A name that is not in the table changes nothing. Ids such as status, prop and troop are kept as
// floats too, and are turned back into whole numbers where a script needs them.
static void SetNumber(MatchEffect& effect, std::string_view name, float value) {
    for (const auto& [known, number] : NUMBERS) {
        if (known == name) effect.*number = value;
    }
}

bool MatchEffect::KnowsNumber(std::string_view name) {
    return std::ranges::count(NUMBERS, name, [](auto& number) { return number.first; }) > 0;
}

MatchEffect MatchEffect::Of(const AbilityDef& ability, int level) {
    MatchEffect effect{.script = ability.luaScript,
                       .damageType = ability.damageType,
                       .leavesTracer = ability.leavesTracer,
                       .level = level};
    for (const GrowthValueDef& value : ability.growthValues) {
        // Level 1 gives the plain value. A value of 40 with a growth of 5 gives 50 at level 3.
        SetNumber(effect, value.niceName, value.value + float(level - 1) * value.growth);
    }
    // Comes after the named numbers, so an area definition overrides a radius given there. A
    // binary area has no fall-off.
    if (const auto area = KivDefinition::LookupDefinition<AOEDef>(ability.AOEDefId)) {
        effect.radius = area->pureRadius;
        effect.fallOffRadius = area->binary ? 0 : area->fallOffRadius;
        effect.fallOffShare = area->fallOffPercent;
    }
    return effect;
}

MatchEffect MatchEffect::Of(const SpellDef& spell, int level) {
    MatchEffect effect{.script = spell.script, .damageType = spell.damageType, .level = level};
    // Spells work out their own growth, and their radius comes from these values, as they have no
    // area definition.
    for (const SpellValueDef& value : spell.values) SetNumber(effect, value.desc, value.ValueAt(level));
    effect.source = {eDamageSourceType::Spell, spell.id, -1};
    return effect;
}

// What it does, as written down in assets/definitions/README.md.

static Vec2 Towards(Vec2 from, Vec2 to) {
    const float distance = glm::distance(from, to);
    // Two points in the same place have no direction. A fixed one avoids the division by almost
    // nothing, whose result would spoil positions.
    return distance > 0.001f ? (to - from) / distance : Vec2(1, 0);
}

// Abilities work around their user, spells where they were aimed.
static Vec2 Middle(Battlefield& field, const MatchEffect& e) {
    const MatchUnit* user = field.Find(e.userId);
    // This holds for delayed parts too: if the user has fallen meanwhile, the effect works at the
    // place it was aimed at.
    return user ? user->position : e.place;
}

static void HurtArea(Battlefield& field, const MatchEffect& e, Vec2 middle) {
    // 1 - e.team picks the enemies. The share is how much of the damage reaches a unit at its
    // distance.
    for (const auto& hit : field.UnitsIn(e, middle, 1 - e.team)) field.Hurt(*hit.unit, e, hit.share);
}

static void Repeat(Battlefield& field, int count, float interval, const std::function<void(int i)>& action) {
    // The first comes with no delay, the next one interval later. Each gets its own copy of the
    // action, so callers must capture by value whatever ends with them. A count of 0 does nothing.
    for (int i = 0; i < count; ++i) field.After(float(i) * interval, [action, i] { action(i); });
}

// The target, and with an area whoever stands beside it.
static void Hit(Battlefield& field, const MatchEffect& e) {
    MatchUnit* target = field.Find(e.targetId);
    if (!target || !target->CanBeHurt()) return;
    if (e.leavesTracer) field.traces.push_back({e.userId, target->id});
    // The area lies around the target, not around the user as in Area.
    if (e.radius > 0) return HurtArea(field, e, target->position);
    field.Hurt(*target, e);
}

static void Shoot(Battlefield& field, const MatchEffect& e) { field.Launch(e, Middle(field, e), e.place); }
static void Area(Battlefield& field, const MatchEffect& e) { HurtArea(field, e, Middle(field, e)); }

// How much of its way along a lane lies before that unit.
static float WayTo(const MatchUnit& unit, Vec2 from, const MatchEffect& e) {
    // Compares x alone, as lanes run along it. With a distance of 10, a unit 3 ahead gives 0.3.
    return Clamp01(std::fabs(unit.position.x - from.x) / e.distance);
}

// Sends a shot along the lane count times, every second one on its way back. The start is fixed,
// so the lane stays where the user stood even if he moves or falls.
static void Line(Battlefield& field, const MatchEffect& e) {
    const MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    const Vec2 from = user->position, ahead = user->Ahead(), end = from + ahead * e.distance;
    MatchEffect shown = e;
    shown.targetId = 0;   // only to be seen
    Repeat(field, std::max(int(e.count), 1), LINE_RETURN, [&field, e, shown, from, ahead, end](int i) {
        const bool returns = i % 2 == 1;
        const float flight = field.Launch(shown, returns ? end : from, returns ? from : end);
        for (const auto& hit : field.UnitsInLane(e, from, ahead, 1 - e.team)) {
            const float way = WayTo(*hit.unit, from, e);
            // Damage comes when the shot passes. For a unit at 0.3 of a lane that takes 1 second,
            // that is after 0.3 seconds on the way out and after 0.7 on the way back.
            field.After(flight * (returns ? 1 - way : way), [&field, e, id = hit.unit->id] {
                if (MatchUnit* met = field.Find(id)) field.Hurt(*met, e);
            });
        }
    });
}

// There and back, as far as a castle. Whom she meets on her way out she leaves at its end.
static void Dash(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    // The speed is a divisor below, so it must be above 0.
    if (!user || e.speed <= 0) return;
    const Vec2 from = user->position, ahead = user->Ahead();
    float distance = e.distance;
    for (const int team : {0, 1}) {
        const MatchUnit* castle = field.FindOf(team, UnitType::Engine);
        // The product is positive for a castle that lies ahead, whichever way she faces. Distance
        // 6 with a gap of 4 to it becomes 4.
        if (castle && ahead.x * (castle->position.x - from.x) > 0)
            distance = std::clamp(Gap(*user, *castle), 0.0f, distance);
    }
    for (const auto& hit : field.UnitsInLane(e, from, ahead, 1 - e.team)) {
        // With distance 6, speed 12 and an enemy of radius 0.5 standing 2 away, she meets him
        // after 1.5 / 12 = 0.125 seconds and pushes him the remaining 4.
        const float way = std::fabs(hit.unit->position.x - from.x), rest = std::max(distance - way, 0.0f);
        const float untilMet = std::min(way - hit.unit->def->radialSize, distance) / e.speed;
        field.After(untilMet, [&field, e, ahead, rest, id = hit.unit->id] {
            MatchUnit* met = field.Find(id);
            // Whoever takes no damage is not pushed along, and nobody is once she has fallen.
            if (met && field.Find(e.userId) && field.Hurt(*met, e) > 0)
                field.Shove(*met, ahead * rest, rest / e.speed);
        });
    }
    // Whoever pushes her meanwhile does not stop her. Whole steps bring her back to the same place.
    constexpr float STEP = Battlefield::STEP, half = STEP / 2;
    // Rounded to whole steps, and the velocity is worked out from the rounded time so that the
    // distance stays exact. Distance 5 at speed 12 takes 8.33 steps of 0.05, so 8: 0.4 seconds at
    // 12.5.
    const float seconds = std::max(std::round(distance / e.speed / STEP), 1.0f) * STEP;
    // The half step keeps the end clear of a step's edge, where float rounding could add or lose a
    // step. The way back replaces this rush before it runs out.
    user->rush = Rush{.velocity = ahead * distance / seconds, .seconds = seconds + half};
    field.After(seconds - half, [&field, e, from, seconds] {
        MatchUnit* back = field.Find(e.userId);
        if (!back) return;
        back->Face(from);
        // Aims from where she really is, so a push on the way out is made good.
        back->rush = Rush{.velocity = (from - back->position) / seconds, .seconds = seconds - half};
    });
}

static void Charge(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    user->rush = Rush{.velocity = Towards(user->position, e.place) * CHARGE_SPEED,
                      .seconds = (e.distance + user->def->radialSize) / CHARGE_SPEED,
                      .effect = e};
}

// On the own side of that enemy: behind him the castle would shoot.
static void AppearBeside(Battlefield& field, MatchUnit& user, const MatchUnit& enemy) {
    // The two just touch. With radii of 0.5 and 0.4 and an enemy at x = 2, a user of team 0 stands
    // at 2.9 and one of team 1 at 1.1.
    const float apart = enemy.def->radialSize + user.def->radialSize;
    const Vec2 home(user.team == 0 ? apart : -apart, 0);
    field.MoveBy(user, enemy.position + home - user.position);
    user.Face(enemy.position);
}

// Picks the enemy with the least health within reach, castles left out, and appears at his side.
// Of equals the first found is taken.
static void Jump(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    MatchUnit* weakest = nullptr;
    for (const auto& unit : field.UnitsToMeet()) {
        if (!user->CanAttack(*unit) || !unit->CanBeHurt() || !unit->def->MobileUnit() ||
            Gap(*user, *unit) > e.distance)
            continue;
        if (!weakest || unit->health < weakest->health) weakest = unit.get();
    }
    // With nobody in reach it falls back on the chosen target, at whatever distance.
    if (!weakest) weakest = field.Find(e.targetId);
    if (!weakest || !user->CanAttack(*weakest)) return;   // he has vanished meanwhile
    // Moves before the picture is placed, so that it shows at the new position.
    AppearBeside(field, *user, *weakest);
    field.Place(e, e.prop, user->position);
    field.Hurt(*weakest, e);
}

static void Leap(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    // Stops short of the aim by the user's radius. An aim 5 away with radius 0.5 and enough reach
    // gives 4.5, covered at 11.25 a second.
    const float distance =
        std::min(e.distance, glm::distance(user->position, e.place) - user->def->radialSize);
    user->rush = Rush{.velocity = Towards(user->position, e.place) * distance / LEAP_SECONDS,
                      .seconds = LEAP_SECONDS - Battlefield::STEP / 2};
    field.After(LEAP_SECONDS, [&field, e] {
        field.Place(e, e.prop, Middle(field, e));
        Area(field, e);
    });
}

static void Throw(Battlefield& field, const MatchEffect& e) {
    const Vec2 from = Middle(field, e);
    MatchEffect burst = e;
    burst.targetId = 0;   // it bursts where it lands
    // An aim beyond reach keeps its direction and is shortened: at 8 with a distance of 5, it
    // lands at 5.
    field.Launch(burst, from,
                 from + Towards(from, e.place) * std::min(e.distance, glm::distance(from, e.place)));
}

static void Visit(Battlefield& field, const MatchEffect& e) {
    const MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    std::vector<int> visited;
    // The hosts are chosen once, at the start. Whoever comes near later is not visited.
    for (const auto& hit : field.UnitsIn(e, user->position, 1 - e.team)) visited.push_back(hit.unit->id);
    // Three enemies and a count of 2 make 6 hits in turn, the last after 0.5 seconds. With no
    // enemies there are no visits, so the division by their number below is not reached.
    const int visits = int(visited.size()) * int(e.count);
    Repeat(field, visits, BETWEEN_VISITS, [&field, e, visited](int i) {
        MatchUnit* host = field.Find(visited[size_t(i) % visited.size()]);
        // The visits end when the user falls, and a fallen host's turns pass unused.
        if (host && field.Find(e.userId)) field.Hurt(*host, e);
    });
}

static void Rain(Battlefield& field, const MatchEffect& e) {
    const int count = std::max(int(e.count), 1);
    field.Place({.team = e.team}, e.prop, e.place);   // nobody's, for it goes on when its user falls
    // Spread evenly from the start: 5 times over 2 seconds fall at 0, 0.4, 0.8, 1.2 and 1.6. Each
    // asks anew who stands in the area.
    Repeat(field, count, e.seconds / float(count), [&field, e](int) { HurtArea(field, e, e.place); });
}

static void Drain(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    // Only to be seen.
    const MatchEffect life{.projectile = e.projectile, .team = e.team, .targetId = e.userId};
    const auto drain = [&](MatchUnit& unit, float share) {
        // Two shares meet here: the parameter is the part of the damage that reaches the unit,
        // e.share the part of the dealt damage that heals the user. 50 dealt at 0.4 heal 20.
        const float drained = field.Hurt(unit, e, share) * e.share;
        if (drained > 0) field.Launch(life, unit.position, user->position);
        field.Heal(*user, drained);
    };
    if (e.radius > 0) {
        for (const auto& hit : field.UnitsIn(e, user->position, 1 - e.team)) drain(*hit.unit, hit.share);
    } else if (MatchUnit* target = field.Find(e.targetId)) {
        drain(*target, 1);
    }
}

static void Push(Battlefield& field, const MatchEffect& e) {
    const Vec2 middle = Middle(field, e);
    for (const auto& hit : field.UnitsIn(e, middle, 1 - e.team)) {
        // Everyone is pushed the full distance, however little of the damage reaches them. A unit
        // exactly in the middle goes along +x, as Towards has no better direction.
        field.Shove(*hit.unit, Towards(middle, hit.unit->position) * e.distance);
        field.Hurt(*hit.unit, e, hit.share);
    }
}

static void Pull(Battlefield& field, const MatchEffect& e) {
    HurtArea(field, e, e.place);
    // The damage falls once, at the start; the pull goes on each step. It looks up the area each
    // time, so newcomers are caught as well and those who got out are let go.
    Repeat(field, int(e.seconds / Battlefield::STEP), Battlefield::STEP, [&field, e](int) {
        for (const auto& hit : field.UnitsIn(e, e.place, 1 - e.team)) {
            const float left = glm::distance(hit.unit->position, e.place);
            field.Drift(*hit.unit, Towards(hit.unit->position, e.place) *
                                       std::min(PULL_SPEED * Battlefield::STEP, left));
        }
    });
}

static void Explode(Battlefield& field, const MatchEffect& e) {
    // Before the kill, as the area lies around the user.
    HurtArea(field, e, Middle(field, e));
    if (MatchUnit* user = field.Find(e.userId)) field.Kill(*user);
}

static void Burn(Battlefield& field, const MatchEffect& e) {
    MatchEffect tick = e;
    tick.damage *= BURN_TICK;   // given for a second
    // For 30 a second over 3 seconds, there are 6 ticks of 15, from 0 to 2.5 seconds. A rest
    // shorter than a tick is dropped.
    Repeat(field, int(e.seconds / BURN_TICK), BURN_TICK,
           [&field, tick](int) { HurtArea(field, tick, tick.place); });
}

static void Strongest(Battlefield& field, const MatchEffect& e) {
    std::vector<MatchUnit*> enemies;
    for (const auto& unit : field.UnitsToMeet()) {
        if (unit->team != e.team && unit->def->MobileUnit() && unit->CanBeHurt())
            enemies.push_back(unit.get());
    }
    // Stable, so enemies with the same health keep the field's order and the choice does not
    // depend on the sort.
    std::stable_sort(enemies.begin(), enemies.end(), [](auto* a, auto* b) { return a->health > b->health; });
    // There may be fewer enemies than the count asks for.
    enemies.resize(std::min(enemies.size(), size_t(e.count)));
    for (const MatchUnit* unit : enemies) {
        // The sign stays where the enemy stood, while the damage follows him by his id.
        field.Place(e, e.prop, unit->position);
        field.After(IDEA_SECONDS, [&field, e, id = unit->id] {
            if (MatchUnit* struck = field.Find(id)) field.Hurt(*struck, e);
        });
    }
}

static void Heal(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    // A count of 1 means the user alone, without any area. If he is gone, the friends around the
    // place are healed instead.
    if (user && int(e.count) == 1) return field.Heal(*user, e.healing);
    for (const auto& hit : field.UnitsIn(e, Middle(field, e), e.team)) {
        const bool isNurse = hit.unit == user && !user->Is(UnitType::Ruvududo);   // troops heal others only
        if (isNurse || !hit.unit->def->MobileUnit()) continue;
        field.Place(e, e.mark, hit.unit->position);
        field.Heal(*hit.unit, e.healing);
    }
}

static void Help(Battlefield& field, const MatchEffect& e) {
    for (const auto& hit : field.UnitsIn(e, Middle(field, e), e.team)) field.Give(*hit.unit, e);
}

static void Self(Battlefield& field, const MatchEffect& e) {
    if (MatchUnit* user = field.Find(e.userId)) field.Give(*user, e);
}

static void Summon(Battlefield& field, const MatchEffect& e) {
    const auto troop = KivDefinition::LookupDefinition<TeamFighterDef>(int(e.troop));
    const Vec2 middle = Middle(field, e);
    for (int i = 0; troop && i < int(e.count); ++i) {
        MatchUnit* guard = field.Summon(troop, e.level, e.team, middle);
        // Without room for one, the rest are not tried either.
        if (!guard) return;
        guard->isClone = true;
        // Even ones go to the left, odd ones to the right. A third stands at -1.6 again, like the
        // first.
        field.MoveBy(*guard, {i % 2 ? GUARD_DISTANCE : -GUARD_DISTANCE, 0});
        field.Place(e, e.mark, guard->position);
    }
}

// The names are those in the definitions. Each may stand here once, since Run calls every entry
// that matches.
constexpr std::pair<std::string_view, void (*)(Battlefield&, const MatchEffect&)> SCRIPTS[] = {
    {"Hit", Hit},      {"Shoot", Shoot}, {"Area", Area},
    {"Line", Line},    {"Dash", Dash},   {"Charge", Charge},
    {"Jump", Jump},    {"Leap", Leap},   {"Throw", Throw},
    {"Visit", Visit},  {"Rain", Rain},   {"Drain", Drain},
    {"Push", Push},    {"Pull", Pull},   {"Explode", Explode},
    {"Burn", Burn},    {"Heal", Heal},   {"Help", Help},
    {"Status", Area},  {"Self", Self},   {"Strongest", Strongest},
    {"Summon", Summon}};

bool MatchEffect::KnowsScript(std::string_view name) {
    // A rider is there from the start.
    return name == "Carry" ||
           std::ranges::count(SCRIPTS, name, [](auto& script) { return script.first; }) > 0;
}

void MatchEffect::Run(Battlefield& field) const {
    // The mana is given at once, even when the effect itself is delayed. The match adds it to the
    // side after the field's step.
    if (MatchUnit* user = field.Find(userId)) user->manaGiven += mana;
    // Works on a copy, as the effect it was called on may be gone when a delay ends.
    const auto run = [&field, effect = *this] {
        // Its picture comes with what it does. Some show it later, or elsewhere.
        if (effect.script != "Leap" && effect.script != "Rain" && effect.script != "Strongest")
            field.Place(effect, effect.prop, Middle(field, effect));
        // A name without an entry, like Carry, runs no script here and leaves just its picture and
        // mana.
        for (const auto& [name, script] : SCRIPTS) {
            if (name == effect.script) script(field, effect);
        }
    };
    if (delay > 0)
        field.After(delay, run);
    else
        run();
}

bool MatchEffect::MovesUser() const { return script == "Jump" || script == "Leap"; }

bool MatchEffect::RunsAlongLane() const { return script == "Dash" || script == "Line"; }

bool MatchEffect::WorksAtTarget() const {
    // Without a radius an effect can reach nobody but its target. With one, these four still count
    // as aimed at it.
    return radius == 0 || script == "Hit" || script == "Throw" || script == "Leap" || script == "Rain";
}

bool MatchEffect::IsForFriends() const {
    return script == "Heal" || script == "Help" || script == "Self" || script == "Summon";
}
