#pragma once
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
struct ChestAmounts;
struct ChestCardReward;
enum class eRarityType;

// How much of something a chest holds.
class CmpCurrencyInfo : public KivCmp {
public:
    void SetContent(const ChestAmounts& amounts, const std::string& title, const std::string& iconName,
                    Color amountColor);

private:
    Ref<Sprite> CurrencyIcon_Sprite;
    Ref<Label> CurrencyTypeLabel_Label, CurrencyAmountLabel_Label;
};

// How many cards of a rarity it holds, or how likely one is.
class CmpCardInfo : public KivCmp {
public:
    void SetContent(const ChestCardReward& cards, float tier, eRarityType rarity);

private:
    Ref<Sprite> CardIcon_Sprite;
    Ref<Label> CardTypeLabel_Label, CardAmountLabel_Label;
};
