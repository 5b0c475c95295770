#pragma once
#include "definitions/UnitEnums.hpp"

const char* HpSpriteName(UnitType type);                     // empty for what has no bar
float DamageRatio(eArmorTypes armor, eDamageTypes damage);   // by the rules that are loaded
