#pragma once
#include "content/KivDefinition.hpp"

enum class eSettingDataType { Toggle, Number };
enum class eKivPlatformFlags { All = -1, None = 0, PC = 1, Mobile = 2, Console = 4 };

struct SettingRange {
    float realValue = 0;      // for the game
    float displayValue = 0;   // for the player
};

// A choice that players have in the settings of the game.
class SettingsDef : public KivDefinition {
public:
    int sortOrder = 0;
    eSettingDataType settingType = eSettingDataType::Toggle;
    std::string visibleNameLocToken;
    int defaultIndex = 0;   // of the ranges
    std::vector<SettingRange> settingRanges;
    int displayDecimals = 0;
    std::string valueToken;   // its text holds the value
    eKivPlatformFlags enabledPlatforms = eKivPlatformFlags::None;

    bool IsDisabled(eKivPlatformFlags platform) const { return (int(enabledPlatforms) & int(platform)) == 0; }
    float VisibleValueToReal(int visible) const;   // of that range, or the nearest one

    std::vector<std::string> ErrorCheck() const override;
};
