#pragma once
#include "definitions/UnitDef.hpp"
#include "server/matches/MatchEffect.hpp"
#include "server/matches/StatusChanges.hpp"
#include <optional>

class AbilityDef;
class StatusEffectDef;

struct UnitStatus {
    Ptr<StatusEffectDef> def;
    StatusChanges changes;
    DamageData source;
    float since = 0;   // the match's clock
    float age = 0, seconds = 0;
    float sinceTick = 0;
};

struct UnitAbility {
    Ptr<AbilityDef> def;
    MatchEffect effect;   // at the level of its unit
    float coolDown = 0;   // seconds left
};

// A run or a push, during which the unit does nothing else.
struct Rush {
    Vec2 velocity{0};
    float seconds = 0;
    MatchEffect effect = {};   // on whoever is in the way, and stops it
};

// What its player's level adds to a unit, in parts of its own values.
struct UnitBonus {
    float health = 0, power = 0, speed = 0;
};
struct SideBonus {
    UnitBonus hero, castle, troops;
};

// A hero, castle or troop in a match. Places are on the ground: x, and z as y.
struct MatchUnit {
    int id = 0;   // 1 to 255
    Ptr<UnitDef> def;
    int level = 1, team = 0;
    UnitBonus bonus;
    int skinDefId = -1;
    float age = 0;       // seconds
    bool dead = false;   // gone with the next step
    float health = 0, maxHealth = 0;
    float sinceHurt = 0;     // seconds
    bool recovers = false;   // health comes back by itself
    std::vector<UnitStatus> statuses;
    bool isClone = false;   // called by an ability
    int mountId = 0;        // whom it rides
    Vec2 seat{0};           // towards that one's back, and upwards

    Vec2 position{0}, velocity{0};   // velocity in units a second
    Vec2 destination{0};             // where this walk ends
    Vec2 drift{0};                   // how far others have moved it in this step
    eUnitFacingDirection facing = eUnitFacingDirection::Right;
    std::optional<Rush> rush;
    float busy = 0;                       // seconds until it can do something else
    float mayLeaveAt = 0;                 // of these seconds, when the player sends it away
    int foeId = 0;                        // whom it fights or walks up to
    std::vector<UnitAbility> abilities;   // that it uses by itself; the first is its attack

    // What the player wants of a hero.
    std::optional<Vec2> walkTo;
    int chosenTargetId = 0;
    bool retaliates = true;

    eRiridArivationType animation = eRiridArivationType::Idle;
    float animationStart = 0;   // the match's clock

    // Of this step.
    float previousHealth = 0, damageTaken = 0, healed = 0, manaGiven = 0;
    DamageData hurtBy;
    bool fellToUltimate = false;   // until the match has counted it

    bool Is(UnitType type) const { return def->GetUnitType() == type; }
    float Get(Attrib attribute) const;
    StatusChanges Changes() const;
    DamageData AsSource() const;
    eRiridArivationType HeldPose() const;                     // while a status holds it
    eRiridArivationType AddedPose() const;                    // of a status that lets it go on
    bool CanBeMet() const { return !dead && mountId == 0; }   // nobody reaches a rider
    bool CanBeHurt() const { return Changes().taken > 0; }    // or else blows pass it by altogether
    bool CanAttack(const MatchUnit& other) const;
    Vec2 Ahead() const { return {facing == eUnitFacingDirection::Right ? 1 : -1, 0}; }
    void Face(Vec2 place);
};

// The depth of the field looks shorter than it is, so bodies need more of it.
constexpr Vec2 AS_SEEN{1, 0.75f};

// Between the edges of both, as seen; negative when they overlap.
float Gap(const MatchUnit& a, const MatchUnit& b);
