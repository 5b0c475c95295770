/*
 * Lists the fields of a prop's record and of its file; ErrorCheck judges a prop by its id alone.
 */
#include "definitions/PropDef.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PropDef, KivDefinition, dieOnCollide, lifetime, tickInterval, luaScript, onSpawnSFX, onDeathSFX,
          loopSFX, prefabEffect)
KV_RECORD(PropDataFile, void, props)

std::vector<std::string> PropDef::ErrorCheck() const { return CheckMatchId(id); }
