/*
 * Translates a player's choice, an index into settingRanges, into the value that the game uses,
 * and checks that the default choice exists.
 */
#include "definitions/SettingsDef.hpp"
#include "core/Attributes.hpp"
#include "core/ListExtensions.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSettingDataType, Toggle, Number)
KV_ENUM(eKivPlatformFlags, All, None, PC, Mobile, Console)   // flags are stored without a sign, and All is -1
KV_RECORD(SettingRange, void, realValue, displayValue)
KV_RECORD(SettingsDef, KivDefinition, sortOrder, settingType, visibleNameLocToken, defaultIndex,
          settingRanges, displayDecimals, valueToken, enabledPlatforms)
KV_MEMBERS(SettingsDef, Marked("enabledPlatforms", DisplayAttribute{eDisplay::Bitmask}))

float SettingsDef::VisibleValueToReal(int visible) const {
    return GetValueClampedAt(settingRanges, visible).realValue;
}

std::vector<std::string> SettingsDef::ErrorCheck() const {
    // An empty settingRanges fails here as well, since no index fits it. VisibleValueToReal needs
    // at least one range to clamp to.
    if (!InBounds(settingRanges, defaultIndex)) return {"defaultIndex names none of settingRanges"};
    return {};
}
