#pragma once

// Ids of the gameplay settings. Accounts keep them as numbers.
enum class eSettingType {
    SpawnLeft,
    AutoRetaliate,
    UnitPickRadiusModifier,
    ButtonSize,
    MoveHoldTime,
    UseExtraFX,
    BatteryMode,   // nothing reads it
};
