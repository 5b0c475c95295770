/*
 * Asks for a purchase and acts on the answer after the popup has closed. A tap on the price button
 * sets isConfirmed and closes; OnClosed then reads that flag and goes on with the purchase.
 * Closing in another way leaves the flag unset, so nothing is bought.
 */
#include "ui/popups/PopupPurchaseConfirm.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "ui/GAME.hpp"
#include "ui/widgets/CmpCurrencyButton.hpp"
#include "ui/widgets/PriceButton.hpp"

KV_RECORD(PurchaseConfirmContent, void, currencyType, cost, titleText, questionText, buttonText,
          showExitButton, tapDimToClose)
KV_RECORD(PopupPurchaseConfirm, PopupWindow, titleLabel_Label, questionLabel_Label,
          CurrencyContainer_Transform)

void PopupPurchaseConfirm::SetContent(const UIContent& content) {
    const auto purchase = content.As<PurchaseConfirmContent>();
    if (!purchase) return;
    _content = purchase;
    isConfirmed = false;
    titleLabel_Label->SetText(purchase->titleText);
    questionLabel_Label->SetText(purchase->questionText);
    const auto confirm = [this] { PurchaseAndClose(); };
    // The button is spawned once and filled anew for later contents.
    if (!currencyCmp) currencyCmp = CmpCurrencyButton::Spawn(CurrencyContainer_Transform);
    // The button gets the closing step, not onConfirm, which has to wait for OnClosed.
    currencyCmp->SetContent(purchase->currencyType, purchase->cost, confirm, purchase->buttonText);
    // The offer to exchange gems for the missing coins is a popup of this class, so this one makes way for it.
    if (purchase->currencyType == eCurrencyType::SoftCurrency)
        currencyCmp->buyButton_PriceButton->onTooExpensive = confirm;
    ShowCloseButton(purchase->showExitButton);
    closeWithDim = purchase->tapDimToClose;
}

void PopupPurchaseConfirm::PurchaseAndClose() {
    isConfirmed = true;
    Close();
}

void PopupPurchaseConfirm::Cancel() {
    // The close button goes straight to Close and does not call onCancel.
    if (_content) SafeInvoke(_content->onCancel);
    Close();
}

void PopupPurchaseConfirm::OnClosed() {
    // Reads and clears the flag in one step, so a later closing cannot confirm again.
    if (!std::exchange(isConfirmed, false)) return;
    if (currencyCmp->buyButton_PriceButton->CanAfford()) return SafeInvoke(_content->onConfirm);
    // When the balance falls short, the price and onConfirm go on to GAME together.
    GAME::SpendCurrency(_content->currencyType, _content->cost, _content->onConfirm);
}
