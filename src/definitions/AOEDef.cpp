/*
 * Lists the fields of an area and rejects impossible sizes.
 */
#include "definitions/AOEDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(AOEDef, KivDefinition, pureRadius, fallOffRadius, fallOffPercent, binary)
KV_RECORD(AOEDataFile, void, aoes)

std::vector<std::string> AOEDef::ErrorCheck() const {
    if (pureRadius < 0 || fallOffRadius < 0) return {"a radius is negative"};
    // Negatives are gone by now, so a sum of 0 means that both radii are 0.
    if (pureRadius + fallOffRadius == 0) return {"it has no size"};
    return {};
}
