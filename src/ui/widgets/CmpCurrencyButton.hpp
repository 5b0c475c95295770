#pragma once
#include "ui/KivCmp.hpp"

class Label;
class PriceButton;
enum class eCurrencyType;

// The large button of a confirmation, 280 x 92: a caption over a price. It buys when the balance covers that at the time
// of the tap, and otherwise offers gems for the missing coins or the way to the store.
class CmpCurrencyButton : public KivCmp {
public:
    Ref<PriceButton> buyButton_PriceButton;

    static Ref<CmpCurrencyButton> Spawn(const Ref<Transform>& parent);
    void SetContent(eCurrencyType currency, int amount, std::function<void()> onPurchase,
                    const std::string& localizedText);

private:
    Ref<Label> label_Label;
};
