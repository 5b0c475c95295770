#pragma once
#include "definitions/UnitEnums.hpp"
#include "engine/core/Math.hpp"
#include "net/match/MatchEnums.hpp"

class AbilityDef;
class Battlefield;
class SpellDef;

// What an ability or a spell does: its script, its numbers at one level, and who uses it where. Numbers that the
// definition does not give keep their first value.
struct MatchEffect {
    std::string script;
    eDamageTypes damageType = eDamageTypes::Regular;
    float damage = 0, healing = 0;
    float radius = 0;                            // of the area
    float fallOffRadius = 0, fallOffShare = 1;   // outside of it the effect grows weaker
    float distance = 0;
    float speed = 0;   // units a second
    float delay = 0, seconds = 0;
    // Seconds from the start of its move until it works, and until the move ends.
    float windUp = 0.3f, pose = 0.6f;
    float share = 0;   // of the damage, as health for who deals it
    float count = 0;
    float hold = 0;     // seconds between the start and the end of its move
    float height = 0;   // of a rider's seat
    float mana = 0;     // for the player of its user
    bool leavesTracer = false;
    float status = -1, projectile = -1, prop = -1, troop = -1;   // ids
    float mark = -1;                                             // the prop at each unit that it hits

    int level = 1, team = 0;
    bool isUltimate = false;
    int userId = 0;     // unit; 0 for spells
    int targetId = 0;   // unit, if there is one
    Vec2 place{0};      // of the target, or where the player aims
    DamageData source;

    static MatchEffect Of(const AbilityDef& ability, int level);
    static MatchEffect Of(const SpellDef& spell, int level);
    // What definitions may name: anything else does nothing.
    static bool KnowsScript(std::string_view name);
    static bool KnowsNumber(std::string_view name);

    void Run(Battlefield& field) const;
    bool IsForFriends() const;
    bool MovesUser() const;       // to another place, where he stays
    bool RunsAlongLane() const;   // straight to the left or right, as its picture does
    bool WorksAtTarget() const;   // not around its user
};
