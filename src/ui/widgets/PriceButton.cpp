/*
 * Shows a price, colours it by what the player can pay, and on a click buys or deals with the lack
 * of money. SetPrice builds on SetRealPrice and then adds the currency and amount. The purchase
 * callback sits behind a shared pointer that is renewed with each price, which lets a late answer
 * find out whether its offer still stands.
 */
#include "ui/widgets/PriceButton.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/widgets/PictureAndWord.hpp"

KV_RECORD(PriceButton, Component, currencyIcon, priceLabel, showsBalance)

constexpr Color TOO_MUCH{1, 0.54f, 0.51f, 1};

void PriceButton::OnCreated() {
    GetComponent<KivButton>()->clickCallback = [this] { Click(); };
    // Either balance may change while the button is on show. OnDestroyed must remove the same
    // handlers, or the events would call a button that is gone.
    PlayerManager::SoftCurrencyChanged.Add(this, &PriceButton::ShowBalance);
    PlayerManager::HardCurrencyChanged.Add(this, &PriceButton::ShowBalance);
}

void PriceButton::OnDestroyed() {
    PlayerManager::SoftCurrencyChanged.Remove(this, &PriceButton::ShowBalance);
    PlayerManager::HardCurrencyChanged.Remove(this, &PriceButton::ShowBalance);
}

void PriceButton::SetPrice(eCurrencyType newCurrency, int newAmount, std::function<void()> newOnBuy) {
    // This must come first: it resets the currency and amount that are set below.
    SetRealPrice(newAmount == 0 ? KivLoc::GetText("ui_common_free") : ToCommaString(newAmount),
                 std::move(newOnBuy));
    currency = newCurrency;
    amount = newAmount;
    SetActiveTo(currencyIcon, amount > 0);
    // SetRealPrice has already coloured the label, but with an amount of 0, so the colour is
    // worked out again for the real amount.
    ShowBalance();
    if (amount == 0) return;
    currencyIcon->SetSprite(currency == eCurrencyType::HardCurrency ? "Icon_Reward_Gems"
                                                                    : "Icon_Reward_Coins");
    // The text was centred alone while the icon was hidden. Now that the icon shows, the two are
    // centred together.
    CenterTogether(currencyIcon, priceLabel);
}

void PriceButton::SetRealPrice(const std::string& price, std::function<void()> newOnBuy) {
    currency = eCurrencyType::RealCurrency;
    amount = 0;
    onBuy = std::make_shared<std::function<void()>>(std::move(newOnBuy));
    // A handler for too high a price must be set after the price, because each new price clears it
    // here.
    onTooExpensive = nullptr;
    SetActiveTo(currencyIcon, false);
    priceLabel->SetText(price);
    CenterTogether(currencyIcon, priceLabel);
    ShowBalance();
}

bool PriceButton::CanAfford() const {
    // Real prices also have an amount of 0, so they count as affordable here and a click goes
    // straight to the callback.
    if (amount == 0 || !PlayerManager::playerData) return true;
    return currency == eCurrencyType::HardCurrency ? PlayerManager::CanAffordHardCurrencyCost(amount)
                                                   : PlayerManager::CanAffordSoftCurrencyCost(amount);
}

void PriceButton::ShowBalance() {
    priceLabel->SetColor(!showsBalance || CanAfford() ? Color::WHITE : TOO_MUCH);
}

void PriceButton::Buy() {
    // The local copy keeps the callback alive while it runs, even if it sets a new price on this
    // button.
    if (const auto buy = onBuy) SafeInvoke(*buy);
}

void PriceButton::Click() {
    if (CanAfford()) return Buy();
    if (onTooExpensive) return onTooExpensive();
    // Buttons are pooled: by the time that the coins are there, this one may sell something else.
    GAME::SpendCurrency(currency, amount, [self = Ref(this), wanted = std::weak_ptr(onBuy)] {
        // The weak pointer expires once another price has replaced the callback, and then nothing
        // is bought.
        if (self && self->IsActiveAndEnabled() && !wanted.expired()) self->Buy();
    });
}
