#include "account/PlayerManager.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/store/StoreShelves.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"

class CmpIAPDailyItemTall : public StoreTile {
public:
    void SetContent(const Ptr<PlayerDailyStoreItem>& shown, int index);

private:
    void Clicked() override;

    Ref<Label> LockedLabel_Label;
    Ref<Transform> freeNotif_Transform;
    Ptr<PlayerDailyStoreItem> item;
    int _index = 0;
};
KV_RECORD(CmpIAPDailyItemTall, StoreTile, LockedLabel_Label, freeNotif_Transform)
KV_RECORD(CmpIAPDailyGroup, StoreSection)

static int UnlockTier(int slot) { return DefManager::shopDefsFile->GetUnlockTierForSlot(slot); }
static bool IsLocked(int slot) { return PlayerManager::ArenaTier() < UnlockTier(slot); }
static bool IsSoldOut(const PlayerDailyStoreItem& item) {
    return item.stockLimited && item.stockRemaining < 1;
}
static bool IsFreeToTake(const PlayerDailyStoreItem& item, int slot) {
    return !IsLocked(slot) && item.stockRemaining > 0 && item.cost < 1 &&
           item.currencyType == eCurrencyType::None;
}

static void MakePurchase(int slot, int64_t stockEnd, const Ref<Transform>& from) {
    AskStore<PurchaseIAPDailyItemResponse>(
        "store/purchaseDailyItem", PurchaseIAPDailyItemRequest{{}, slot, stockEnd}, [from](auto& answer) {
            KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
            PlayerManager::playerData->dailyStoreData = answer.dailyStoreData;
            HandOverRewards(
                answer.rewardData,
                {.from = from, .returnTab = eMainSelectionType::Store, .storeTab = eStoreTabType::Daily});
            InnerScreenStore::instance->RebuildSections(false);
        });
}

void CmpIAPDailyItemTall::SetContent(const Ptr<PlayerDailyStoreItem>& shown, int index) {
    item = shown;
    _index = index;
    SetActiveTo(freeNotif_Transform, IsFreeToTake(*item, index));
    LockedLabel_Label->SetText(IsLocked(index) ? Replaced(KivLoc::GetText("ui_unlocks_at_arena"), "{ID}",
                                                          std::to_string(UnlockTier(index)))
                                               : "");
    if (IsLocked(index)) {
        Clear();
        ShowGround("Locked");
        return ShowFitted(Icon_Sprite, GameDefinition().uiAtlas, "Icon_LockedLarge", iconSide * 3 / 4);
    }
    ShowReward(*item->reward);
    IsSoldOut(*item) ? ShowTaken("ui_store_out_of_stock") : ShowPrice(item->currencyType, item->cost);
}

void CmpIAPDailyItemTall::Clicked() {
    Pop();
    if (IsLocked(_index) || IsSoldOut(*item)) {
        KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
        if (IsLocked(_index))
            GAME::Shake(Icon_Sprite->transform, GameDefinition().lockedShake);
        else
            Say("ui_store_out_of_stock");
        return;
    }
    const auto buy = [slot = _index, end = PlayerManager::playerData->dailyStoreData->expiresAtUnixTimestamp,
                      from = transform] { MakePurchase(slot, end, from); };
    if (item->cost < 1) return buy();
    Morvane::QueuePopupConfirmIAPPurchase({.storeItem = item, .onConfirm = buy});
}

// Tiles keep their places, for rewards fly from them.
void CmpIAPDailyGroup::Init() {
    const auto& items = PlayerManager::playerData->dailyStoreData->items;
    if (tiles.size() > items.size()) ClearTiles();
    while (tiles.size() < items.size()) AddTile<CmpIAPDailyItemTall>();
    for (size_t i = 0; i < items.size(); ++i)
        static_cast<CmpIAPDailyItemTall&>(*tiles[i]).SetContent(items[i], int(i));
    LayOut();
    CountToNewStock();
}

bool CmpIAPDailyGroup::HasFreeItemToCollect() {
    const auto& items = PlayerManager::playerData->dailyStoreData->items;
    for (size_t i = 0; i < items.size(); ++i)
        if (IsFreeToTake(*items[i], int(i))) return true;
    return false;
}
