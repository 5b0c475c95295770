#include "tuning/DamageResponseData.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(DamageResponseData, Asset, priority, scriptPath)
