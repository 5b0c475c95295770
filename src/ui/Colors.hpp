/*
 * Gathers compile-time colours in two forms: six-digit hex strings for text, and Color values
 * whose channels run from 0 to 1.
 */
#pragma once
#include "engine/core/Math.hpp"
#include <array>

// The palette that screens share. Texts are for colour marks within labels.
struct Colors {
    static constexpr float BG_DIM_ALPHA = 0.75f;   // of what popups darken

    static constexpr const char* HEX_Red = "e73c3c";
    static constexpr const char* HEX_Green = "4ce84c";
    // The second entry of HEX_Rarity repeats this value as a literal of its own, so changing one
    // leaves the other as it was.
    static constexpr const char* HEX_Blue = "0099f2";
    static constexpr const char* HEX_Cyan = "00FFFF";
    static constexpr const char* HEX_Yellow = "FFFF00";
    static constexpr const char* HEX_RedCantUse = "EC5555";
    // Common, rare, epic, legendary, heroic, any.
    static constexpr std::array HEX_Rarity{"FFFFFF", "0099f2", "fad213", "db80ff", "eb5409", "3de830"};

    static constexpr Color NORMAL_COLOR{1, 1, 1, 1};
    // The three disabled greys get darker by steps, 0.25, 0.15 and 0.025, and all stay opaque.
    static constexpr Color DISABLED_COLOR{0.25f, 0.25f, 0.25f, 1};
    static constexpr Color BIGTIME_DISABLED_COLOR{0.15f, 0.15f, 0.15f, 1};
    static constexpr Color MASSIVELY_DISABLED_COLOR{0.025f, 0.025f, 0.025f, 1};
    static constexpr Color HIDE_UI_COLOR{0.3f, 0.3f, 0.3f, 1};
    // White, not black, at zero alpha: a blend between this and NORMAL_COLOR changes the alpha
    // alone.
    static constexpr Color WHITE_CLEAR{1, 1, 1, 0};
    static constexpr Color BLACK_HALFA{0, 0, 0, 0.5f};
    static constexpr Color lightGreyHalfA{0.2941f, 0.2941f, 0.2941f, 0.5f};
    static constexpr Color darkGreyHalfA{0.0823f, 0.0823f, 0.0823f, 0.5f};
    // The divisor must stay a float, since 150 / 255 in whole numbers would be 0.
    static constexpr Color activePurple{150 / 255.0f, 56 / 255.0f, 190 / 255.0f, 1};
    static constexpr Color activeYellow{0.8679245f, 0.8355381f, 0, 1};
    static constexpr Color activeGreen{101 / 255.0f, 226 / 255.0f, 33 / 255.0f, 1};
    static constexpr Color activeBlue{0, 199 / 255.0f, 1, 1};
    static constexpr Color notActiveGray{0.42f, 0.42f, 0.42f, 1};
    static constexpr Color notActiveGreen{53 / 255.0f, 68 / 255.0f, 45 / 255.0f, 1};
    static constexpr Color notActiveBlue{53 / 255.0f, 81 / 255.0f, 90 / 255.0f, 1};
    static constexpr Color cooldownGray{0.392f, 0.392f, 0.392f, 1};
    static constexpr Color bottomGradientOrange{1, 148 / 255.0f, 0, 1};
};
