/*
 * Joins a caption to a price button. Spawn creates it under a parent, and SetContent has to follow
 * to give it a price and an action; the tap itself is handled by the price button, not here.
 */
#include "ui/widgets/CmpCurrencyButton.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "ui/widgets/PriceButton.hpp"

KV_RECORD(CmpCurrencyButton, KivCmp, buyButton_PriceButton, label_Label)

Ref<CmpCurrencyButton> CmpCurrencyButton::Spawn(const Ref<Transform>& parent) {
    const auto button = ObjFromPrefab<CmpCurrencyButton>(parent);
    Reset(button->transform);
    return button;
}

void CmpCurrencyButton::SetContent(eCurrencyType currency, int amount, std::function<void()> onPurchase,
                                   const std::string& localizedText) {
    buyButton_PriceButton->SetPrice(currency, amount, std::move(onPurchase));
    label_Label->SetText(localizedText);
}
