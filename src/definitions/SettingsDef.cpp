#include "definitions/SettingsDef.hpp"
#include "core/ListExtensions.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSettingDataType, Toggle, Number)
KV_FLAGS(eKivPlatformFlags, PC, Mobile, Console)
KV_RECORD(SettingRange, void, realValue, displayValue)
KV_RECORD(SettingsDef, KivDefinition, sortOrder, settingType, visibleNameLocToken, defaultIndex,
          settingRanges, displayDecimals, valueToken, enabledPlatforms)

float SettingsDef::VisibleValueToReal(int visible) const {
    return GetValueClampedAt(settingRanges, visible).realValue;
}

std::vector<std::string> SettingsDef::ErrorCheck() const {
    if (!InBounds(settingRanges, defaultIndex)) return {"defaultIndex names none of settingRanges"};
    return {};
}
