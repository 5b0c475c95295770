#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "account/records/StoreRecords.hpp"
#include "app/Morvane.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/PriceButton.hpp"

KV_RECORD(IAPPurchaseConfirmContent, void, spriteName, spriteScale, isSeasonPass, currencyType, cost,
          subTitle, showExitButton, tapDimToClose)
KV_RECORD(CmpIAPDailyItem, StoreTile)
KV_RECORD(PopupIAPPurchaseConfirm, PopupWindow, subTitleLabel_Label, CmpIapContainer_Transform,
          SeasonPassContainer_Transform, Picture_Sprite, buyButton_PriceButton)

void Morvane::QueuePopupConfirmIAPPurchase(IAPPurchaseConfirmContent content) {
    KivUI::Queue<PopupIAPPurchaseConfirm>(std::move(content));
}

void Morvane::ShowPopupConfirmIAPPurchase(IAPPurchaseConfirmContent content) {
    KivUI::Show<PopupIAPPurchaseConfirm>(std::move(content));
}

void CmpIAPDailyItem::SetContent(const PlayerDailyStoreItem& item) {
    reward = item.reward;
    ShowReward(*reward);
}

void CmpIAPDailyItem::Clicked() {
    if (reward->rewardType == eRewardType::Card) PopupRewardInfo::ShowInfo(*reward);
}

void PopupIAPPurchaseConfirm::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    const auto purchase = content.As<IAPPurchaseConfirmContent>();
    if (!purchase) return;
    _content = purchase;
    _fireAfterClosed = false;
    const auto& item = purchase->storeItem;
    const bool hasPicture = !item && !purchase->spriteName.empty();
    SetActiveTo(CmpIapContainer_Transform, bool(item));
    SetActiveTo(Picture_Sprite, hasPicture);
    SetActiveTo(SeasonPassContainer_Transform, !item && !hasPicture && purchase->isSeasonPass);
    subTitleLabel_Label->SetText(purchase->subTitle);
    if (item) {
        if (!_displayItem) _displayItem = KivCmp::ObjFromPrefab<CmpIAPDailyItem>(CmpIapContainer_Transform);
        _displayItem->SetContent(*item);
    } else if (hasPicture) {
        Picture_Sprite->SetAtlas(purchase->atlas);
        Picture_Sprite->SetSprite(purchase->spriteName);
        if (const AtlasSprite* found =
                purchase->atlas ? purchase->atlas->Find(purchase->spriteName) : nullptr) {
            const Vec2 size = found->Size() * purchase->spriteScale;
            Picture_Sprite->SetSize(int(size.x), int(size.y));
        }
    }
    buyButton_PriceButton->SetPrice(item ? item->currencyType : purchase->currencyType,
                                    item ? item->cost : purchase->cost, [this] {
                                        _fireAfterClosed = true;
                                        Close();
                                    });
    ShowCloseButton(purchase->showExitButton);
    closeWithDim = purchase->tapDimToClose;
}

void PopupIAPPurchaseConfirm::OnDimClicked() {
    if (_content) SafeInvoke(_content->onCancel);
    Close();
}

void PopupIAPPurchaseConfirm::OnClosed() {
    if (std::exchange(_fireAfterClosed, false)) SafeInvoke(_content->onConfirm);
}
