#pragma once
#include "ui/popups/PopupWindow.hpp"

class Atlas;
class CmpCurrencyButton;
class CmpIAPDailyItem;
class Label;
struct PlayerDailyStoreItem;
enum class eCurrencyType;

// What is bought is a daily item with its own price, or else a picture, or else the season's pass.
struct IAPPurchaseConfirmContent {
    Ptr<PlayerDailyStoreItem> storeItem;
    std::string spriteName;
    Ptr<Atlas> atlas;
    float spriteScale = 1;
    bool isSeasonPass = false;
    eCurrencyType currencyType{};
    int cost = 0;
    std::string subTitle;
    std::function<void()> onConfirm;   // once the popup has gone
    std::function<void()> onCancel;    // for a tap beside the window
    bool showExitButton = true, tapDimToClose = true;
};

// Shows what coins or gems are about to be spent on. It changes nothing: onConfirm buys.
class PopupIAPPurchaseConfirm : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void PurchaseAndClose();
    void Cancel();
    void OnClosed() override;

private:
    void ShowPicture();
    void OnDimClicked() override { Cancel(); }

    Ref<Label> subTitleLabel_Label;
    Ref<Transform> CmpIapContainer_Transform, SeasonPassContainer_Transform, CurrencyContainer_Transform;
    Ref<Sprite> Picture_Sprite;
    Ref<CmpCurrencyButton> currencyCmp;
    Ref<CmpIAPDailyItem> _displayItem;
    Ptr<IAPPurchaseConfirmContent> _content;
    bool _fireAfterClosed = false;
};
