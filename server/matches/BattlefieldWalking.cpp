// Where units go and stand. A fight has to be read from afar: bodies keep clear of each other, pairs fight side by
// side, and troops use the whole depth of the field.
#include "server/matches/Battlefield.hpp"

constexpr float WELL_WITHIN = 0.8f;   // of its reach a unit stops, or it would stand just outside
constexpr float CLOSE_UP = 1;         // who reaches no farther looks for a place beside its target
constexpr float LANE_END = 3.4f;      // before the castle, where troops turn towards it
constexpr float STEEP = 1.4f;         // depth to width between two fighters, from which one hides the other
constexpr float EVADE_GAP = 0.45f;    // to whoever is in the way
constexpr float ELBOW_ROOM = 0.28f;   // between friends; enemies keep the distance of their weapons
constexpr float HEAP_DEPTH = 0.25f;
constexpr int LANES = 4;
constexpr int SPREAD_ROUNDS = 2;   // in a step: giving way to one may mean stepping on another

// Nobody goes where the HUD would hide him. The players look from opposite edges, and their cards reach over the near
// corner at their right.
constexpr float HAND_FROM = 0.8f, HAND_WHOLE = 2;   // from the middle of the near edge
constexpr float HAND_DEPTH = 0.8f;
constexpr float HEAD_ROOM = 0.9f;   // above the far edge, for a health bar below the timer
// At either side, or one of the players would see a castle in its place.
constexpr float CASTLE_ROOM = 1.7f;

// What a troop would rather walk, in units.
constexpr float PER_RIVAL = 0.8f;     // than share its enemy with one more friend
constexpr float FOR_LOYALTY = 0.7f;   // than turn from the enemy it has
constexpr float FOR_ROOM = 4;         // than stand one unit deep in somebody else
constexpr float FOR_LEVEL = 0.9f;     // than fight from before or behind

// Around a target, as seen on the screen.
constexpr Vec2 FIGHTING_PLACES[] = {{1, 0},  {0.66f, 0.75f},  {0.66f, -0.75f},
                                    {-1, 0}, {-0.66f, 0.75f}, {-0.66f, -0.75f}};

// Some have eyes for one enemy only, the others fight whoever comes near on their way to the castle.
MatchUnit* Battlefield::TargetOf(const MatchUnit& troop) {
    const int enemy = 1 - troop.team;
    MatchUnit* wanted = nullptr;
    if (troop.def->targetType == eUnitTargettingType::Hero) wanted = FindOf(enemy, UnitType::Ruvududo);
    if (troop.def->targetType == eUnitTargettingType::Engine) wanted = FindOf(enemy, UnitType::Engine);
    if (wanted && troop.CanAttack(*wanted)) return wanted;
    const float reach = troop.Get(Attrib::AutoAttackRange);
    if (troop.def->fixedPosition) return Nearest(troop, reach);

    const float sight = std::max(troop.Get(Attrib::EngageDistance), reach);
    MatchUnit* best = nullptr;
    float leastWay = HUGE_VALF;
    for (const auto& other : units) {
        const float gap = Gap(troop, *other);
        if (gap > sight || !troop.CanAttack(*other)) continue;
        const bool isOwn = other->id == troop.foeId;
        if (isOwn && gap <= reach) return other.get();
        const auto rivals = std::ranges::count_if(
            units, [&](const auto& rival) { return rival.get() != &troop && rival->foeId == other->id; });
        const float way = gap + PER_RIVAL * float(rivals) - (isOwn ? FOR_LOYALTY : 0);
        if (way >= leastWay) continue;
        leastWay = way;
        best = other.get();
    }
    return best ? best : FindOf(enemy, UnitType::Engine);
}

Vec2 Battlefield::FreeLane(int team, Vec2 lowest, Vec2 highest) {
    Vec2 best = lowest;
    float leastCrowd = HUGE_VALF;
    for (int lane = 0; lane < LANES; ++lane) {
        const Vec2 place = Lerp(lowest, highest, float(lane) / (LANES - 1));
        float crowd = random.Value();   // decides between lanes that are about the same
        for (const auto& unit : UnitsToMeet()) {
            if (unit->team != team || !unit->def->MobileUnit()) continue;
            crowd += std::max(1.5f - std::fabs(unit->position.y - place.y), 0.0f);
        }
        if (crowd >= leastCrowd) continue;
        leastCrowd = crowd;
        best = place;
    }
    return best;
}

Vec2 Battlefield::PlaceBeside(const MatchUnit& unit, const MatchUnit& target) const {
    const float radius = unit.def->radialSize;
    const float apart = radius + target.def->radialSize + unit.Get(Attrib::AutoAttackRange) * WELL_WITHIN;
    Vec2 best = target.position;
    float leastWay = HUGE_VALF;
    for (const Vec2 side : FIGHTING_PLACES) {
        const Vec2 place = target.position + side * apart / AS_SEEN;
        float way = glm::distance(unit.position, place) + (side.y != 0 ? FOR_LEVEL : 0) +
                    FOR_ROOM * glm::distance(place, Within(place, *unit.def));
        for (const auto& other : UnitsToMeet()) {
            if (other.get() == &unit) continue;
            const float apartThere = glm::length((other->position - place) * AS_SEEN);
            way += FOR_ROOM * std::max(radius + other->def->radialSize + ELBOW_ROOM - apartThere, 0.0f);
        }
        if (way >= leastWay) continue;
        leastWay = way;
        best = place;
    }
    return best;
}

bool Battlefield::Attack(MatchUnit& unit, MatchUnit& target) {
    if (unit.abilities.empty() || unit.abilities[0].coolDown > 0 || !Use(unit, unit.abilities[0], &target))
        return false;
    unit.abilities[0].coolDown = unit.Get(Attrib::AutoAttackRate);
    return true;
}

void Battlefield::Approach(MatchUnit& unit, MatchUnit& target) {
    unit.foeId = target.id;
    const float reach = unit.Get(Attrib::AutoAttackRange);
    const Vec2 way = target.position - unit.position;
    const bool reaches = Gap(unit, target) <= reach;
    if (reaches && Attack(unit, target)) return;
    bool walks = false;
    if (!reaches && unit.Is(UnitType::TeamFighter) && target.Is(UnitType::Engine) &&
        std::fabs(way.x) > LANE_END)
        walks = WalkTo(unit, {target.position.x, unit.position.y});
    else if (reach <= CLOSE_UP && (!reaches || std::fabs(way.y) > STEEP * std::fabs(way.x)))
        walks = WalkTo(unit, PlaceBeside(unit, target));
    else if (!reaches)
        walks = WalkTo(unit, target.position);
    if (reaches) unit.Face(target.position);
    if (!walks) Show(unit, eRiridArivationType::Idle);
}

// The nearest one whom the unit is about to walk into.
const MatchUnit* Battlefield::InTheWay(const MatchUnit& unit, Vec2 direction) const {
    const MatchUnit* nearest = nullptr;
    float leastGap = EVADE_GAP;
    for (const auto& other : UnitsToMeet()) {
        const Vec2 to = other->position - unit.position;
        const float gap = Gap(unit, *other);
        if (gap >= leastGap || glm::dot(to, direction) <= 0.4f * glm::length(to)) continue;
        leastGap = gap;
        nearest = other.get();
    }
    return nearest;
}

bool Battlefield::WalkTo(MatchUnit& unit, Vec2 place, float stopBefore) {
    const Vec2 way = Within(place, *unit.def) - unit.position;
    const float length = glm::length(way), left = length - stopBefore;
    const float speed = unit.Get(Attrib::Speed) * unit.Changes().speed;
    if (unit.def->fixedPosition || speed <= 0 || left < 0.02f) return false;
    Vec2 direction = way / length;
    if (const MatchUnit* other = unit.Changes().passes ? nullptr : InTheWay(unit, direction)) {
        const Vec2 to = other->position - unit.position;
        const bool standsThere = glm::distance(place, other->position) <
                                 other->def->radialSize + unit.def->radialSize + ELBOW_ROOM;
        if (standsThere && other->def->fixedPosition && other->team == unit.team) return false;
        if (!standsThere && glm::dot(to, direction) < left) {   // around him, on the side that has room
            Vec2 aside = glm::normalize(Vec2(-to.y, to.x));
            if (glm::dot(aside, direction) < 0) aside = -aside;
            const Vec2 there = unit.position + aside * EVADE_GAP;
            if (there != Within(there, *unit.def)) aside = -aside;
            direction = glm::normalize(aside + direction * 0.5f);
        }
    }
    unit.destination = Within(unit.position + direction * left, *unit.def);   // games walk there on their own
    unit.velocity = direction * speed;
    unit.Face(place);
    const Vec2 before = unit.position;
    MoveBy(unit, direction * std::min(speed * STEP, left));
    Show(unit, eRiridArivationType::Move);
    return unit.position != before;   // the edge of the field is as far as it gets
}

Vec2 Battlefield::Within(Vec2 place, const UnitDef& def) const {
    // A disc may touch the border before and behind.
    const Vec2 most = size / 2.0f - Vec2(CASTLE_ROOM, 0.6f * def.radialSize);
    const float x = std::clamp(place.x, -most.x, most.x);
    const float underHand = HAND_DEPTH * Clamp01((std::fabs(x) - HAND_FROM) / (HAND_WHOLE - HAND_FROM));
    const float edge = std::min(most.y, size.y / 2 + HEAD_ROOM - def.hpBarOffset.y);
    const float atHand = std::min(edge, most.y - underHand);
    return {x, x > 0 ? std::clamp(place.y, -atHand, edge) : std::clamp(place.y, -edge, atHand)};
}

void Battlefield::MoveBy(MatchUnit& unit, Vec2 way) {
    if (!unit.def->fixedPosition) unit.position = Within(unit.position + way, *unit.def);
}

void Battlefield::Shove(MatchUnit& unit, Vec2 way, float seconds) {
    seconds = std::round(seconds / STEP) * STEP;
    if (unit.def->fixedPosition || unit.rush || seconds <= 0) return;
    unit.rush = Rush{.velocity = way / seconds, .seconds = seconds - STEP / 2};
}

// Games are told of it as of a walk, or they would show the unit there only a second later.
void Battlefield::Drift(MatchUnit& unit, Vec2 way) {
    const Vec2 before = unit.position;
    MoveBy(unit, way);
    unit.drift += unit.position - before;
}

// A hero who stands and fights nobody is where his player wants him: his own troops push him aside, but not along.
static Vec2 Pushed(const MatchUnit& unit, Vec2 way, const MatchUnit& by) {
    const bool stays = unit.Is(UnitType::Ruvududo) && unit.team == by.team && unit.velocity == Vec2(0) &&
                       unit.foeId == 0 && by.velocity != Vec2(0);
    return stays ? Vec2(0, way.y) : way;
}

// Units that stand in each other's way give way, the lighter one more. Those that fly hide as much as the others.
void Battlefield::KeepApart() {
    for (int round = 0; round < SPREAD_ROUNDS; ++round) {
        for (size_t i = 0; i < units.size(); ++i) {
            for (size_t j = i + 1; j < units.size(); ++j) {
                MatchUnit &a = *units[i], &b = *units[j];
                const float overlap = (a.team == b.team ? ELBOW_ROOM : 0) - Gap(a, b);
                if (overlap <= 0 || !a.CanBeMet() || !b.CanBeMet() || a.rush || b.rush) continue;
                if (a.Changes().passes || b.Changes().passes) continue;
                const Vec2 seen = (b.position - a.position) * AS_SEEN;
                // A third of it; the next rounds do the rest.
                const Vec2 way = (glm::length(seen) > 0.001f ? glm::normalize(seen) : Vec2(0, 1)) / AS_SEEN *
                                 (overlap / 3);
                const float massA = a.Get(Attrib::Mass), massB = b.Get(Attrib::Mass);
                const float shareOfB = massA + massB > 0 ? massA / (massA + massB) : 0.5f;
                Drift(a, Pushed(a, -way * (1 - shareOfB), b));
                Drift(b, Pushed(b, way * shareOfB, a));
            }
        }
    }
    for (const auto& unit : units) {
        const Vec2 drift = std::exchange(unit->drift, Vec2(0));
        if (unit->dead || drift == Vec2(0)) continue;
        unit->velocity += drift / STEP;
        unit->destination = Within(unit->position + unit->velocity * (2 * STEP), *unit->def);
    }
}

bool Battlefield::HasHeap() const {
    for (const auto& unit : UnitsToMeet())
        for (const auto& other : UnitsToMeet())
            if (unit != other && Gap(*unit, *other) < -HEAP_DEPTH) return true;
    return false;
}
