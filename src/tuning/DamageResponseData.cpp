/*
 * Registers the damage response asset and marks its scriptPath as a resource path.
 */
#include "tuning/DamageResponseData.hpp"
#include "core/Attributes.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(DamageResponseData, Asset, priority, scriptPath)
KV_MEMBERS(DamageResponseData, Marked("scriptPath", RESOURCE_PATH))
