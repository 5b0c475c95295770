#include "server/matches/MatchUnit.hpp"

float MatchUnit::Get(Attrib attribute) const {
    const float share = attribute == Attrib::Health  ? bonus.health
                        : attribute == Attrib::Power ? bonus.power
                        : attribute == Attrib::Speed ? bonus.speed
                                                     : 0;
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

float Gap(const MatchUnit& a, const MatchUnit& b) {
    return glm::distance(a.position, b.position) - a.def->radialSize - b.def->radialSize;
}
