/*
 * Fills the rows that tell what a chest holds, one kind for currencies and one for cards of a
 * rarity. Both write amounts through RangeText; the card row can give odds instead.
 */
#include "screens/home/ChestInfoRows.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(CmpCurrencyInfo, KivCmp, CurrencyIcon_Sprite, CurrencyTypeLabel_Label, CurrencyAmountLabel_Label)
KV_RECORD(CmpCardInfo, KivCmp, CardIcon_Sprite, CardTypeLabel_Label, CardAmountLabel_Label)

constexpr int ICON_SIZE = 72;

static std::string RangeText(const ChestAmounts& amounts) {
    // 5 and 12 give "x5 - 12"; 5 and 5 give "x5", where the second argument goes unused.
    return Formatted(amounts.largest <= amounts.smallest ? "x{0}" : "x{0} - {1}",
                     ToCommaString(amounts.smallest), ToCommaString(amounts.largest));
}

void CmpCurrencyInfo::SetContent(const ChestAmounts& amounts, const std::string& title,
                                 const std::string& iconName, Color amountColor) {
    ShowFitted(CurrencyIcon_Sprite, nullptr, iconName, ICON_SIZE);
    CurrencyTypeLabel_Label->SetText(title);
    CurrencyAmountLabel_Label->SetText(RangeText(amounts));
    CurrencyAmountLabel_Label->SetColor(amountColor);
}

void CmpCardInfo::SetContent(const ChestCardReward& cards, float tier, eRarityType rarity) {
    // The icon names count from 1 and the enum value is raised to match: value 0 takes "Card_1".
    ShowFitted(CardIcon_Sprite, nullptr, "Card_" + std::to_string(int(rarity) + 1), ICON_SIZE);
    CardTypeLabel_Label->SetText(LocalizedName(rarity));
    CardAmountLabel_Label->SetText(
        cards.chance >= 1 ? RangeText(cards.GetAmountsForTier(tier))
                          : Formatted(KivLoc::GetText("ui_common_one_in"), 1, RoundToInt(1 / cards.chance)));
    CardAmountLabel_Label->SetColor(GameDefinition().GetRarityColor(rarity));
}
