/*
 * Answers what a unit can do and how it looks from its definition, level and statuses. Sums over
 * the statuses are not kept but made anew at each call, so they are right as soon as a status
 * comes or goes. Only Face changes the unit.
 */
#include "server/matches/MatchUnit.hpp"
#include "definitions/StatusEffectDef.hpp"

float MatchUnit::Get(Attrib attribute) const {
    const float share = attribute == Attrib::Health  ? bonus.health
                        : attribute == Attrib::Power ? bonus.power
                        : attribute == Attrib::Speed ? bonus.speed
                                                     : 0;
    // The bonus is a share on top: a value of 200 with a bonus of 0.1 gives 220. Other attributes
    // get a share of 0 and stay as defined.
    return def->GetAttribVal(attribute, level) * (1 + share);
}

StatusChanges MatchUnit::Changes() const {
    StatusChanges all;
    for (const UnitStatus& status : statuses) all.Add(status.changes);
    return all;
}

DamageData MatchUnit::AsSource() const {
    const eDamageSourceType type = Is(UnitType::Ruvududo) ? eDamageSourceType::Ruvududo
                                   : Is(UnitType::Engine) ? eDamageSourceType::Engine
                                                          : eDamageSourceType::TeamFighter;
    return {type, def->id, id};
}

eRiridArivationType MatchUnit::HeldPose() const {
    const StatusEffectDef* first = nullptr;
    for (const UnitStatus& status : statuses) {
        if (status.def->animation == eRiridArivationType::None) continue;
        // The status that sorts first wins, and among equals the earlier one. If none has a pose,
        // Stun is returned.
        if (!first || StatusEffectDef::SortAnimations(*status.def, *first) < 0) first = status.def.get();
    }
    return first ? first->animation : eRiridArivationType::Stun;
}

eRiridArivationType MatchUnit::AddedPose() const {
    for (const UnitStatus& status : statuses) {
        // Here the order of the list decides, without sorting.
        if (!status.changes.Holds() && status.def->animation != eRiridArivationType::None)
            return status.def->animation;
    }
    return eRiridArivationType::None;
}

// Troops that fight close up cannot reach what flies above them.
bool MatchUnit::CanAttack(const MatchUnit& other) const {
    const bool reachesFlying =
        !Is(UnitType::TeamFighter) || def->flying || def->rangeType != eUnitRangeType::Melee;
    if (other.team == team || !other.CanBeMet() || (other.def->flying && !reachesFlying)) return false;
    const StatusChanges changes = other.Changes();
    return !changes.hides && !changes.passes;
}

void MatchUnit::Face(Vec2 place) {
    // Within 0.05 sideways the unit keeps its facing, so tiny shifts do not turn it back and
    // forth.
    if (def->fixedPosition || std::fabs(place.x - position.x) < 0.05f) return;
    facing = place.x > position.x ? eUnitFacingDirection::Right : eUnitFacingDirection::Left;
}

float Gap(const MatchUnit& a, const MatchUnit& b) {
    // Units 4 apart in both directions count as (4, 3), thus 5 apart; with sizes of 1 and 0.5 the
    // gap is 3.5.
    return glm::length((a.position - b.position) * AS_SEEN) - a.def->radialSize - b.def->radialSize;
}
