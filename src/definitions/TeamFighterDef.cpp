#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(UnitValueDef, void, nameToken, descToken, sort, baseValue, growthValue, displayType, iconName)
KV_RECORD(TeamFighterDef, UnitDef, displayValueDefs, sortHP, sortDefenseType, sortMoveSpeed, sortPower,
          sortDPS, sortHitSpeed, sortRange, sortTargetType, sortAttackType)
KV_RECORD(TeamFighterDataFile, void, minTeamFighters, maxTeamFighters, sizeDef, teamFighters)

int TeamFighterDef::GetSortOrderForAttribute(Attrib attribute) const {
    switch (attribute) {
    case Attrib::Health: return sortHP;
    case Attrib::Speed: return sortMoveSpeed;
    case Attrib::Power: return sortPower;
    case Attrib::AutoAttackRate: return sortHitSpeed;
    case Attrib::AutoAttackRange: return sortRange;
    default: return 0;
    }
}

void TeamFighterDataFile::OnEnabled() {
    for (const auto& troop : teamFighters) troop->Init();
    RebuildDefs();
}
