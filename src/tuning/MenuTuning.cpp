/*
 * Registers the menu records and picks the word for a number.
 */
#include "tuning/MenuTuning.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(LeaderboarColors, void, bgColor, outlineColor)
KV_RECORD(StoreItemColorLookupEntry, void, currencyType, rarity, gradientTop, gradientBottom, radialColor,
          innerColor)
KV_RECORD(RarityProgressBar, void, rarity, spriteName)
KV_RECORD(TabGradient, void, top, bottom)
KV_RECORD(ValueToken, void, token, value)
KV_ENUM(eCurveName, Linear)
KV_RECORD(DefinedCurveLookupEntry, void, curve, curveName)

std::string ValueToken::GetText(const std::vector<ValueToken>& tokens, float value) {
    if (tokens.empty()) return {};
    // Searches from the end, so values must rise: with 0, 3 and 5, the number 4 passes 5 and stops
    // at 3.
    size_t i = tokens.size() - 1;
    while (i > 0 && tokens[i].value > value) --i;
    return KivLoc::GetText(tokens[i].token);
}
