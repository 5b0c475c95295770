#include "server/matches/MatchUnit.hpp"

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

float Gap(const MatchUnit& a, const MatchUnit& b) {
    return glm::distance(a.position, b.position) - a.def->radialSize - b.def->radialSize;
}
