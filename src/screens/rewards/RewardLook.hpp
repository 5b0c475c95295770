#pragma once
#include "definitions/SharedEnums.hpp"
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include "engine/core/Ptr.hpp"
#include <string>

class Atlas;
class SeasonRewardDef;
class Sprite;
struct RewardInst;
struct StoreItemColorLookupEntry;

// How a reward is shown, whatever its type. Widgets only place what this says.
struct RewardLook {
    Ptr<Atlas> atlas;
    std::string sprite;   // empty: the type has no picture, or its definition is missing
    std::string name;     // of the thing: "Coins", "Tiger", "Epic chest"
    std::string description;
    std::string amountText;   // "1,200", "+4", or a word for what is not counted: "Skin"
    eRarityType rarity = eRarityType::Null;
    std::string rarityName;   // in the words that fit the thing
    Color rarityColor, amountColor;
    const StoreItemColorLookupEntry* tileColors = nullptr;   // belong to the tuning; none for some types

    static RewardLook Of(const RewardInst& reward);
    static RewardLook Of(const SeasonRewardDef& reward);

    // As large as fits into a square of that side.
    void ShowOn(const Ref<Sprite>& target, int side) const;
};

// Shows a picture of the atlas in its own proportions, as large as fits into a square of that side.
void ShowFitted(const Ref<Sprite>& target, const Ptr<Atlas>& atlas, std::string_view sprite, int side);

std::string CardFrameSprite(eRarityType rarity);   // "Card_Epic"; the common one for no rarity
std::string ChestTierText(int tier);
// Of a chest, an outfit, a wildcard: many languages have another word for a rare card.
std::string ItemRarityText(eRarityType rarity);
