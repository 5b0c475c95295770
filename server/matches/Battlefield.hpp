#pragma once
#include "engine/core/Random.hpp"
#include "server/matches/MatchUnit.hpp"
#include <functional>
#include <memory>
#include <ranges>

class BattleDefsFile;
class ProjectileDef;
class TeamFighterDef;

struct MatchProjectile {
    int id = 0;
    Ptr<ProjectileDef> def;
    MatchEffect effect;   // where it lands
    Vec3 position{0}, destination{0}, velocity{0};
    float secondsLeft = 0, flightTime = 0;
    float age = 0;
    bool fromHand = false;   // of its user
    eUnitFacingDirection facing = eUnitFacingDirection::Right;
};

struct MatchProp {
    int id = 0;
    int defId = 0;
    int team = 0, ownerId = 0;
    Vec2 position{0};
    eUnitFacingDirection facing = eUnitFacingDirection::Right;
    float age = 0, seconds = 0;
};

// Ids of one byte, given out in turn. One that was in use is left alone for a while: games still know it.
class ShortIds {
public:
    explicit ShortIds(float restSeconds) : restSeconds(restSeconds) { freeFrom.fill(0); }
    int Take(float now);   // 0 when there is none
    void Free(int id, float now) { freeFrom[size_t(id)] = now + restSeconds; }

private:
    std::array<float, 256> freeFrom;
    float restSeconds;
    int last = 0;
};

// Everything that fights, and how it fights. It knows nothing of cards, lives and victory.
class Battlefield {
public:
    static constexpr float STEP = 0.05f;   // seconds

    Battlefield(const BattleDefsFile& rules, Vec2 size, uint32_t seed);

    void Step();
    void ForgetStep();     // what happened in the last one
    void RestartClock();   // the games' clocks begin anew, too

    // None when there were too many units in the last minute.
    MatchUnit* Summon(const Ptr<UnitDef>& def, int level, int team, Vec2 position);
    void SummonTroops(const Ptr<TeamFighterDef>& def, int level, int team, Vec2 position);
    Vec2 FreeLane(int team, Vec2 lowest, Vec2 highest);   // between them, where the team has most room
    bool CanUse(const MatchUnit& unit, const UnitAbility& ability);   // whatever its cooldown
    // On that target, or on the nearest. False when it can do nothing now.
    bool Use(MatchUnit& unit, const UnitAbility& ability, MatchUnit* chosen = nullptr);

    // For effects.
    struct Hit {
        MatchUnit* unit;
        float share;   // of the effect, less at the edge of the area
    };
    std::vector<Hit> UnitsIn(const MatchEffect& area, Vec2 middle, int team);
    std::vector<Hit> UnitsInLane(const MatchEffect& lane, Vec2 from, Vec2 ahead, int team);
    // The enemies whom it would meet now.
    std::vector<Hit> HitsOf(const MatchUnit& unit, const UnitAbility& ability, MatchUnit* chosen);
    float Hurt(MatchUnit& unit, const MatchEffect& effect, float share = 1);   // the health lost
    void Heal(MatchUnit& unit, float amount);
    void Give(MatchUnit& unit, const MatchEffect& effect);   // its status
    void Kill(MatchUnit& unit);
    void MoveBy(MatchUnit& unit, Vec2 way);   // stays within the field, castles where they are
    // The same in so many seconds, in which it does nothing else.
    void Shove(MatchUnit& unit, Vec2 way, float seconds = 0.2f);
    void Drift(MatchUnit& unit, Vec2 way);   // a small part of a longer way, whatever else it does
    float Launch(const MatchEffect& effect, Vec2 from, Vec2 to);       // seconds of its flight
    void Place(const MatchEffect& effect, float propId, Vec2 place);   // nothing without such a prop
    void After(float seconds, std::function<void()> action);

    MatchUnit* Find(int id);                                    // alive
    MatchUnit* Nearest(const MatchUnit& unit, float mostGap);   // enemy whom it can attack
    MatchUnit* FindOf(int team, UnitType type);                 // its hero or castle, alive
    const std::vector<std::unique_ptr<MatchUnit>>& Units() const { return units; }
    auto UnitsToMeet() const {
        return units | std::views::filter([](const auto& unit) { return unit->CanBeMet(); });
    }
    const std::vector<MatchProjectile>& Projectiles() const { return projectiles; }
    const std::vector<MatchProjectile>& Landed() const { return landed; }   // in this step
    const std::vector<MatchProp>& Props() const { return props; }
    bool HasHeap() const;   // somebody stands so deep in another that one of them is hard to tell
    Vec2 Size() const { return size; }

    // Of this step: blows from afar that are seen as a line.
    struct Trace {
        int attackerId, defenderId;
    };
    std::vector<Trace> traces;

    Random random;
    std::array<SideBonus, 2> bonuses;   // by team, of units that are summoned from now on

private:
    void Act(MatchUnit& unit);
    void ActAsHero(MatchUnit& unit);
    void ActAsTroop(MatchUnit& unit);
    void ActAsHelper(MatchUnit& unit);
    void Run(MatchUnit& unit);
    void Approach(MatchUnit& unit, MatchUnit& target);   // and attack
    bool Attack(MatchUnit& unit, MatchUnit& target);     // false when it has to wait
    MatchUnit* TargetOf(const MatchUnit& troop);
    MatchUnit* TargetFor(const MatchUnit& unit, const UnitAbility& ability, MatchUnit* chosen);
    bool UseTrick(MatchUnit& unit);
    bool WalkTo(MatchUnit& unit, Vec2 place, float stopBefore = 0);   // false when it is there
    Vec2 PlaceBeside(const MatchUnit& unit, const MatchUnit& target) const;
    const MatchUnit* InTheWay(const MatchUnit& unit, Vec2 direction) const;
    Vec2 Within(Vec2 place, const UnitDef& def) const;   // the field, where it is seen whole
    void Show(MatchUnit& unit, eRiridArivationType animation, bool again = false);
    void Lose(MatchUnit& unit, float damage, const DamageData& source);
    void FeelStatuses(MatchUnit& unit);
    void Recover(MatchUnit& hero);
    void KeepApart();
    void MoveProjectiles();
    void Mount(const MatchUnit& mount, const MatchEffect& carry);
    void Ride(MatchUnit& rider);
    void Hold(MatchUnit& unit, const MatchEffect& effect);

    struct Later {
        float at;
        std::function<void()> action;
    };

    const BattleDefsFile& rules;
    Vec2 size;
    float time = 0;
    float clock = 0;   // like `time`, but restarts
    std::vector<std::unique_ptr<MatchUnit>> units;
    std::vector<MatchProjectile> projectiles, landed;
    std::vector<MatchProp> props;
    std::vector<Later> later;
    ShortIds unitIds{60}, projectileIds{3}, propIds{3};
};
