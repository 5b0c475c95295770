#include "server/matches/MatchEffect.hpp"
#include "definitions/AOEDef.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "server/matches/Battlefield.hpp"
#include <algorithm>

constexpr float LINE_WIDTH = 0.4f;        // to each side
constexpr float LINE_RETURN = 0.5f;       // seconds until it comes back
constexpr float CHARGE_SPEED = 8;         // units a second
constexpr float BETWEEN_VISITS = 0.15f;   // seconds
constexpr float BURN_TICK = 0.5f;         // seconds
constexpr float PULL_TICK = 0.1f;         // seconds
constexpr float PULL_SPEED = 2.5f;        // units a second
constexpr float LEAP_SECONDS = 0.3f;

// How definitions call the numbers.
constexpr std::pair<std::string_view, float MatchEffect::*> NUMBERS[] = {
    {"damage", &MatchEffect::damage},   {"healing", &MatchEffect::healing},
    {"radius", &MatchEffect::radius},   {"distance", &MatchEffect::distance},
    {"speed", &MatchEffect::speed},     {"delay", &MatchEffect::delay},
    {"seconds", &MatchEffect::seconds}, {"share", &MatchEffect::share},
    {"count", &MatchEffect::count},     {"status", &MatchEffect::status},
    {"prop", &MatchEffect::prop},       {"projectile", &MatchEffect::projectile},
    {"troop", &MatchEffect::troop}};

static void SetNumber(MatchEffect& effect, std::string_view name, float value) {
    for (const auto& [known, number] : NUMBERS) {
        if (known == name) effect.*number = value;
    }
}

MatchEffect MatchEffect::Of(const AbilityDef& ability, int level) {
    MatchEffect effect{.script = ability.luaScript, .damageType = ability.damageType, .level = level};
    for (const GrowthValueDef& value : ability.growthValues) {
        SetNumber(effect, value.niceName, value.value + float(level - 1) * value.growth);
    }
    if (const auto area = KivDefinition::LookupDefinition<AOEDef>(ability.AOEDefId)) {
        effect.radius = area->pureRadius;
        effect.fallOffRadius = area->binary ? 0 : area->fallOffRadius;
        effect.fallOffShare = area->fallOffPercent;
    }
    return effect;
}

MatchEffect MatchEffect::Of(const SpellDef& spell, int level) {
    MatchEffect effect{.script = spell.script, .damageType = spell.damageType, .level = level};
    for (const SpellValueDef& value : spell.values) SetNumber(effect, value.desc, value.ValueAt(level));
    effect.source = {eDamageSourceType::Spell, spell.id, -1};
    return effect;
}

// What it does, as written down in assets/definitions/README.md.

static Vec2 Towards(Vec2 from, Vec2 to) {
    const float distance = glm::distance(from, to);
    return distance > 0.001f ? (to - from) / distance : Vec2(1, 0);
}

// Abilities work around their user, spells where they were aimed.
static Vec2 Middle(Battlefield& field, const MatchEffect& e) {
    const MatchUnit* user = field.Find(e.userId);
    return user ? user->position : e.place;
}

static void HurtArea(Battlefield& field, const MatchEffect& e, Vec2 middle) {
    for (const auto& hit : field.UnitsIn(e, middle, 1 - e.team)) field.Hurt(*hit.unit, e, hit.share);
}

static void Repeat(Battlefield& field, int count, float interval, const std::function<void(int i)>& action) {
    for (int i = 0; i < count; ++i) field.After(float(i) * interval, [action, i] { action(i); });
}

// The target, and with an area whoever stands beside it.
static void Hit(Battlefield& field, const MatchEffect& e) {
    MatchUnit* target = field.Find(e.targetId);
    if (!target) return;
    if (e.radius > 0) return HurtArea(field, e, target->position);
    field.Hurt(*target, e);
}

static void Shoot(Battlefield& field, const MatchEffect& e) { field.Launch(e, Middle(field, e), e.place); }
static void Area(Battlefield& field, const MatchEffect& e) { HurtArea(field, e, Middle(field, e)); }

static void Line(Battlefield& field, const MatchEffect& e) {
    const Vec2 from = Middle(field, e), direction = Towards(from, e.place),
               end = from + direction * e.distance;
    MatchEffect shown = e;
    shown.targetId = 0;   // only to be seen
    Repeat(field, std::max(int(e.count), 1), LINE_RETURN, [&field, e, shown, from, direction, end](int i) {
        const bool returns = i % 2 == 1;
        const float flight = field.Launch(shown, returns ? end : from, returns ? from : end);
        for (const auto& unit : field.Units()) {
            const Vec2 way = unit->position - from;
            const float ahead = glm::dot(way, direction),
                        besides = std::fabs(way.x * direction.y - way.y * direction.x);
            const float radius = unit->def->radialSize;
            if (unit->team == e.team || ahead < -radius || ahead > e.distance + radius ||
                besides > LINE_WIDTH + radius)
                continue;
            const float share = std::clamp(ahead / e.distance, 0.0f, 1.0f);
            field.After(flight * (returns ? 1 - share : share), [&field, e, id = unit->id] {
                if (MatchUnit* met = field.Find(id)) field.Hurt(*met, e);
            });
        }
    });
}

static void Dash(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user || e.speed <= 0) return;
    user->rush = Rush{.velocity = Towards(user->position, e.place) * e.speed,
                      .seconds = e.distance / e.speed,
                      .effect = e,
                      .carries = true};
}

static void Charge(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    user->rush = Rush{.velocity = Towards(user->position, e.place) * CHARGE_SPEED,
                      .seconds = (e.distance + user->def->radialSize) / CHARGE_SPEED,
                      .effect = e,
                      .endsAtFirst = true};
}

static void AppearBehind(Battlefield& field, MatchUnit& user, const MatchUnit& enemy) {
    const float besides = enemy.def->radialSize + user.def->radialSize;
    field.MoveBy(user, enemy.position + Towards(user.position, enemy.position) * besides - user.position);
}

static void Jump(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    MatchUnit* weakest = nullptr;
    for (const auto& unit : field.Units()) {
        if (unit->team == e.team || unit->dead || !unit->def->MobileUnit() || Gap(*user, *unit) > e.distance)
            continue;
        if (!weakest || unit->health < weakest->health) weakest = unit.get();
    }
    if (!weakest) weakest = field.Find(e.targetId);
    if (!weakest) return;
    AppearBehind(field, *user, *weakest);
    field.Hurt(*weakest, e);
}

static void Leap(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    const float distance = std::min(e.distance, glm::distance(user->position, e.place));
    user->rush = Rush{.velocity = Towards(user->position, e.place) * distance / LEAP_SECONDS,
                      .seconds = LEAP_SECONDS,
                      .effect = {.team = e.team}};
    field.After(LEAP_SECONDS + Battlefield::STEP, [&field, e] { HurtArea(field, e, Middle(field, e)); });
}

static void Throw(Battlefield& field, const MatchEffect& e) {
    const Vec2 from = Middle(field, e);
    MatchEffect burst = e;
    burst.targetId = 0;   // it bursts where it lands
    field.Launch(burst, from,
                 from + Towards(from, e.place) * std::min(e.distance, glm::distance(from, e.place)));
}

static void Visit(Battlefield& field, const MatchEffect& e) {
    const MatchUnit* user = field.Find(e.userId);
    if (!user) return;
    std::vector<int> visited;
    for (const auto& hit : field.UnitsIn(e, user->position, 1 - e.team)) visited.push_back(hit.unit->id);
    const int visits = int(visited.size()) * int(e.count);
    Repeat(field, visits, BETWEEN_VISITS, [&field, e, visited](int i) {
        MatchUnit *visitor = field.Find(e.userId), *host = field.Find(visited[size_t(i) % visited.size()]);
        if (!visitor || !host) return;
        AppearBehind(field, *visitor, *host);
        field.Hurt(*host, e);
    });
    field.After(float(visits) * BETWEEN_VISITS, [&field, id = e.userId, home = user->position] {
        if (MatchUnit* visitor = field.Find(id)) field.MoveBy(*visitor, home - visitor->position);
    });
}

static void Rain(Battlefield& field, const MatchEffect& e) {
    const int count = std::max(int(e.count), 1);
    Repeat(field, count, e.seconds / float(count), [&field, e](int) { HurtArea(field, e, e.place); });
}

static void Drain(Battlefield& field, const MatchEffect& e) {
    float taken = 0;
    if (e.radius > 0) {
        for (const auto& hit : field.UnitsIn(e, Middle(field, e), 1 - e.team))
            taken += field.Hurt(*hit.unit, e, hit.share);
    } else if (MatchUnit* target = field.Find(e.targetId)) {
        taken = field.Hurt(*target, e);
    }
    if (MatchUnit* user = field.Find(e.userId)) field.Heal(*user, taken * e.share);
}

static void Push(Battlefield& field, const MatchEffect& e) {
    const Vec2 middle = Middle(field, e);
    for (const auto& hit : field.UnitsIn(e, middle, 1 - e.team)) {
        field.MoveBy(*hit.unit, Towards(middle, hit.unit->position) * e.distance);
        field.Hurt(*hit.unit, e, hit.share);
    }
}

static void Pull(Battlefield& field, const MatchEffect& e) {
    HurtArea(field, e, e.place);
    Repeat(field, int(e.seconds / PULL_TICK), PULL_TICK, [&field, e](int) {
        for (const auto& hit : field.UnitsIn(e, e.place, 1 - e.team)) {
            const float left = glm::distance(hit.unit->position, e.place);
            field.MoveBy(*hit.unit,
                         Towards(hit.unit->position, e.place) * std::min(PULL_SPEED * PULL_TICK, left));
        }
    });
}

static void Explode(Battlefield& field, const MatchEffect& e) {
    HurtArea(field, e, Middle(field, e));
    if (MatchUnit* user = field.Find(e.userId)) field.Kill(*user);
}

static void Burn(Battlefield& field, const MatchEffect& e) {
    MatchEffect tick = e;
    tick.damage *= BURN_TICK;   // given for a second
    Repeat(field, int(e.seconds / BURN_TICK), BURN_TICK,
           [&field, tick](int) { HurtArea(field, tick, tick.place); });
}

static void Strongest(Battlefield& field, const MatchEffect& e) {
    std::vector<MatchUnit*> enemies;
    for (const auto& unit : field.Units()) {
        if (unit->team != e.team && !unit->dead && unit->def->MobileUnit()) enemies.push_back(unit.get());
    }
    std::stable_sort(enemies.begin(), enemies.end(), [](auto* a, auto* b) { return a->health > b->health; });
    enemies.resize(std::min(enemies.size(), size_t(e.count)));
    for (MatchUnit* unit : enemies) field.Hurt(*unit, e);
}

static void Heal(Battlefield& field, const MatchEffect& e) {
    MatchUnit* user = field.Find(e.userId);
    if (user && int(e.count) == 1) return field.Heal(*user, e.healing);
    for (const auto& hit : field.UnitsIn(e, Middle(field, e), e.team)) {
        const bool isNurse = hit.unit == user && !user->Is(UnitType::Ruvududo);   // troops heal others only
        if (!isNurse) field.Heal(*hit.unit, e.healing);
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
    for (int i = 0; troop && i < int(e.count); ++i)
        field.Summon(troop, e.level, e.team, middle + Vec2(0, i % 2 ? 0.9f : -0.9f));
}

constexpr std::pair<std::string_view, void (*)(Battlefield&, const MatchEffect&)> SCRIPTS[] = {
    {"Hit", Hit},      {"Shoot", Shoot}, {"Area", Area},
    {"Line", Line},    {"Dash", Dash},   {"Charge", Charge},
    {"Jump", Jump},    {"Leap", Leap},   {"Throw", Throw},
    {"Visit", Visit},  {"Rain", Rain},   {"Drain", Drain},
    {"Push", Push},    {"Pull", Pull},   {"Explode", Explode},
    {"Burn", Burn},    {"Heal", Heal},   {"Help", Help},
    {"Status", Area},  {"Self", Self},   {"Strongest", Strongest},
    {"Summon", Summon}};

void MatchEffect::Run(Battlefield& field) const {
    if (prop >= 0) field.Place(*this, std::max(delay, seconds));
    const auto run = [&field, effect = *this] {
        for (const auto& [name, script] : SCRIPTS) {
            if (name == effect.script) script(field, effect);
        }
    };
    if (delay > 0)
        field.After(delay, run);
    else
        run();
}

bool MatchEffect::IsForFriends() const {
    return script == "Heal" || script == "Help" || script == "Self" || script == "Summon";
}
