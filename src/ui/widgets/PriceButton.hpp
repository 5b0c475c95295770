#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class Label;
class Sprite;
enum class eCurrencyType;

// The button that pays. It buys when the player has enough, and otherwise offers gems for the missing coins or the way
// to the store.
class PriceButton : public Component {
public:
    Ref<Sprite> currencyIcon;
    Ref<Label> priceLabel;
    bool showsBalance = true;
    std::function<void()> onTooExpensive;   // in place of the offers; until the next price is set

    void SetPrice(eCurrencyType currency, int amount, std::function<void()> onBuy);   // 0 is free
    // As the device's store writes it.
    void SetRealPrice(const std::string& price, std::function<void()> onBuy);
    bool CanAfford() const;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void Click();
    void Buy();
    void ShowBalance();   // red as long as it cannot be paid

    eCurrencyType currency{};
    int amount = 0;
    std::shared_ptr<std::function<void()>> onBuy;   // a new one with each price
};
