#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpCurrencyButton;
class Label;
enum class eCurrencyType;

struct PurchaseConfirmContent {
    eCurrencyType currencyType{};
    int cost = 0;
    std::string titleText, questionText, buttonText;
    std::function<void()> onConfirm;   // once the popup has gone, so that it may open the next one
    std::function<void()> onCancel;    // for a tap beside the window
    bool showExitButton = true, tapDimToClose = true;
};

// Asks before coins or gems are spent. It changes nothing: onConfirm buys.
class PopupPurchaseConfirm : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void PurchaseAndClose();
    void Cancel();
    void OnClosed() override;

private:
    void OnDimClicked() override { Cancel(); }

    Ref<Label> titleLabel_Label, questionLabel_Label;
    Ref<Transform> CurrencyContainer_Transform;
    Ref<CmpCurrencyButton> currencyCmp;
    Ptr<PurchaseConfirmContent> _content;
    bool isConfirmed = false;
};
