/*
 * Gives the health-bar sprite for a unit type and hands damage lookups on to the battle
 * definitions.
 */
#include "battle/UnitTypeExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"

const char* HpSpriteName(UnitType type) {
    switch (type) {
    case UnitType::Ruvududo: return "ruvududo_hp_bar";         // no asset
    case UnitType::Engine: return "engine_hp_bar";             // no asset
    case UnitType::TeamFighter: return "teamfighter_hp_bar";   // no asset
    default: return "";
    }
}

float DamageRatio(eArmorTypes armor, eDamageTypes damage) {
    // The definitions take the damage type first.
    return DefManager::battleDefsFile->DamageRatio(damage, armor);
}
