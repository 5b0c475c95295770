/*
 * Describes the castles to the reflection, names them by id and prepares them once their file is
 * read.
 */
#include "definitions/EngineDef.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(EngineDef, UnitDef, iconName)
KV_RECORD(EngineDamageStates, void, healthPercent, skinName, onEnterScreenShake)
KV_RECORD(EngineDataFile, void, sizeDef, damageStates, engines)

std::string EngineDef::Name() const { return KivLoc::GetText("engine_name_" + std::to_string(id)); }

void EngineDataFile::OnEnabled() {
    RebuildDefs();
    // Init runs for disabled castles as well.
    for (const auto& engine : engines) engine->Init();
}
