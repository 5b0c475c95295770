/*
 * Works out a troop card's figures from its unit's attributes and the extra values on its page.
 * One card may bring several troops, so the card's damage and health are those of one unit times
 * Count. OnEnabled must have run first, as it prepares the attributes.
 */
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(UnitValueDef, void, nameToken, descToken, sort, baseValue, growthValue, displayType, iconName)
KV_RECORD(TeamFighterDef, UnitDef, displayValueDefs, sortHP, sortDefenseType, sortMoveSpeed, sortPower,
          sortDPS, sortHitSpeed, sortRange, sortTargetType, sortAttackType)
KV_RECORD(TeamFighterDataFile, void, minTeamFighters, maxTeamFighters, sizeDef, teamFighters)

int TeamFighterDef::GetSortOrderForAttribute(Attrib attribute) const {
    // Attributes without a row of their own get 0.
    switch (attribute) {
    case Attrib::Health: return sortHP;
    case Attrib::Speed: return sortMoveSpeed;
    case Attrib::Power: return sortPower;
    case Attrib::AutoAttackRate: return sortHitSpeed;
    case Attrib::AutoAttackRange: return sortRange;
    default: return 0;
    }
}

int TeamFighterDef::Count(int level) const {
    for (const UnitValueDef& value : displayValueDefs)
        if (value.nameToken == "ui_value_count") return int(value.ValueAt(level));
    return 1;
}

float TeamFighterDef::CardDPS(int level) const {
    return sortDPS > 0 ? float(Count(level)) * GetFinalDPS(level) : 0;
}

float TeamFighterDef::CardHealth(int level) const {
    return float(Count(level)) * GetAttribVal(Attrib::Health, level);
}

void TeamFighterDataFile::OnEnabled() {
    // Init fills the table that GetAttribVal reads; before it, a troop's attributes are all 0.
    for (const auto& troop : teamFighters) troop->Init();
    RebuildDefs();
}
