/*
 * Shows one purchase for confirmation and reports the answer through the callbacks in its content.
 * SetContent fills the window and reuses the tile and button spawned the first time. The buy
 * button leads to PurchaseAndClose, which just sets a flag and closes; OnClosed then calls
 * onConfirm. Cancel calls onCancel before it closes.
 */
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/store/CmpIAPDailyItem.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/CmpCurrencyButton.hpp"

KV_RECORD(IAPPurchaseConfirmContent, void, spriteName, spriteScale, isSeasonPass, currencyType, cost,
          subTitle, showExitButton, tapDimToClose)
KV_RECORD(PopupIAPPurchaseConfirm, PopupWindow, subTitleLabel_Label, CmpIapContainer_Transform,
          SeasonPassContainer_Transform, Picture_Sprite, CurrencyContainer_Transform)

void PopupIAPPurchaseConfirm::SetContent(const UIContent& content) {
    const auto purchase = content.As<IAPPurchaseConfirmContent>();
    // Content of another type leaves the popup as it was.
    if (!purchase) return;
    _content = purchase;
    // The popup can be filled again, and a flag left over would confirm the new purchase unasked.
    _fireAfterClosed = false;
    const auto& item = purchase->storeItem;
    const bool hasPicture = !item && !purchase->spriteName.empty();
    SetActiveTo(CmpIapContainer_Transform, bool(item));
    SetActiveTo(Picture_Sprite, hasPicture);
    SetActiveTo(SeasonPassContainer_Transform, !item && !hasPicture && purchase->isSeasonPass);
    subTitleLabel_Label->SetText(purchase->subTitle);
    if (item) {
        if (!_displayItem) _displayItem = CmpIAPDailyItem::Spawn(CmpIapContainer_Transform);
        _displayItem->SetContent(*item);
        _displayItem->SetupDisplayMode();
    }
    if (hasPicture) ShowPicture();
    if (!currencyCmp) currencyCmp = CmpCurrencyButton::Spawn(CurrencyContainer_Transform);
    currencyCmp->SetContent(
        item ? item->currencyType : purchase->currencyType, item ? item->cost : purchase->cost,
        [this] { PurchaseAndClose(); }, KivLoc::GetText("ui_common_purchase"));
    ShowCloseButton(purchase->showExitButton);
    closeWithDim = purchase->tapDimToClose;
}

void PopupIAPPurchaseConfirm::PurchaseAndClose() {
    _fireAfterClosed = true;
    Close();
}

void PopupIAPPurchaseConfirm::Cancel() {
    if (_content) SafeInvoke(_content->onCancel);
    Close();
}

void PopupIAPPurchaseConfirm::OnClosed() {
    // The flag is cleared before the callback runs, so a second OnClosed, or one caused by the
    // callback, does not confirm twice.
    if (std::exchange(_fireAfterClosed, false)) SafeInvoke(_content->onConfirm);
}

void PopupIAPPurchaseConfirm::ShowPicture() {
    Picture_Sprite->SetAtlas(_content->atlas);
    Picture_Sprite->SetSprite(_content->spriteName);
    const AtlasSprite* found = _content->atlas ? _content->atlas->Find(_content->spriteName) : nullptr;
    // Without the sprite's own size there is nothing to scale, and the widget keeps the size it
    // had.
    if (!found) return;
    // A sprite of 200 by 101 at scale 0.5 becomes 100 by 50, as the cast cuts off fractions.
    const Vec2 size = found->Size() * _content->spriteScale;
    Picture_Sprite->SetSize(int(size.x), int(size.y));
}
