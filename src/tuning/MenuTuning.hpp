#pragma once
#include "definitions/SharedEnums.hpp"
#include "engine/core/Curve.hpp"
#include <string>

struct LeaderboarColors {
    Color bgColor, outlineColor;
};

// Colours of a store tile, by what it sells.
struct StoreItemColorLookupEntry {
    eCurrencyType currencyType = eCurrencyType::None;
    eRarityType rarity = eRarityType::Null;
    Color gradientTop = Color::BLACK, gradientBottom = Color::BLACK, radialColor = Color::BLACK,
          innerColor = Color::BLACK;
};

struct RarityProgressBar {
    eRarityType rarity = eRarityType::Common;
    std::string spriteName;
};

struct TabGradient {
    Color top = Color::CLEAR, bottom = Color::CLEAR;
};

// A word for a number, such as "Fast" from 3 on.
struct ValueToken {
    std::string token;
    float value = 0;

    // Of the highest entry that is not above the number, else of the first one.
    static std::string GetText(const std::vector<ValueToken>& tokens, float value);
};

enum class eCurveName { Linear };
struct DefinedCurveLookupEntry {
    Curve curve;
    eCurveName curveName = eCurveName::Linear;
};
