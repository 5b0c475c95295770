/*
 * Shows a slot of the daily stock as locked, sold out or on sale, and sells what is in it. A tap
 * on an open slot with stock leads to PrePurchaseCostCheck, which asks the player first if the
 * item costs something. MakePurchase then has the currency spent and sends the slot number, and
 * Receive hands over the rewards and refreshes the store. From the tap on, a DailyOrder carries
 * the data through these steps.
 */
#include "screens/store/CmpIAPDailyItemTall.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreServiceRecords.hpp"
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
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/PopupIAPPurchaseConfirm.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(CmpIAPDailyItemTall, StoreTile, LockedLabel_Label, freeNotif_Transform)

constexpr int LOCK_SIDE = 104;

// What the player has tapped. By the time of the answer the tile may show something else.
struct DailyOrder {
    Ptr<PlayerDailyStoreItem> item;
    int slot = 0;
    Ref<Transform> tile, icon;
};

static int UnlockTier(int slot) { return DefManager::shopDefsFile->GetUnlockTierForSlot(slot); }
// The slot opens at the tier itself: with an unlock tier of 3, a player at 2 finds it locked and
// one at 3 finds it open.
static bool IsLocked(int slot) { return PlayerManager::ArenaTier() < UnlockTier(slot); }
static bool IsSoldOut(const PlayerDailyStoreItem& item) {
    // Without a stock limit the remaining count doesn't matter here.
    return item.stockLimited && item.stockRemaining < 1;
}

static void Receive(const DailyOrder& order, const PurchaseIAPDailyItemResponse& answer) {
    const RewardData& bought = *answer.rewardData;
    KivAudio::PlaySound(eSoundFXType::UI_ButtonSpendShards);
    // The first reward speaks for the whole purchase. The test for an empty list has to stand
    // before front().
    const bool wasRandom = !bought.rewards.empty() && bought.rewards.front()->generatedFromRandomCardOfRarity;
    HandOverRewards(answer.rewardData, {.from = order.icon,
                                        .showCardReveal = wasRandom,
                                        .returnTab = eMainSelectionType::Store,
                                        .storeTab = eStoreTabType::Daily});
    InnerScreenStore::instance->ShowAnew();
    // The tile is tested because it may be gone by now. A purchase that brought chests doesn't
    // flash it.
    if (bought.chestRewards.empty() && order.tile) FlashAll(order.tile, GameDefinition().fullFlashHighlight);
}

static void MakePurchase(const DailyOrder& order) {
    // Copies the order, since SpendCurrency may run it after this method has returned.
    const auto send = [order] {
        AskStore(Asking<PurchaseIAPDailyItemResponse>("store/purchaseDailyItem",
                                                      With<PurchaseIAPDailyItemRequest>(order.slot)),
                 [order](const auto& answer) { Receive(order, answer); });
    };
    const PlayerDailyStoreItem& item = *order.item;
    // This decides just about the sound; SpendCurrency is called either way. A free item has
    // currency None and so takes the second branch, with a cost of 0.
    const bool canPay = item.currencyType == eCurrencyType::HardCurrency
                            ? PlayerManager::CanAffordHardCurrencyCost(item.cost)
                            : PlayerManager::CanAffordSoftCurrencyCost(item.cost);
    if (!canPay) KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    GAME::SpendCurrency(item.currencyType, item.cost, send, false);
}

bool CmpIAPDailyItemTall::IsFreeToTake(const PlayerDailyStoreItem& item, int slot) {
    return !IsLocked(slot) && item.stockRemaining > 0 && item.cost < 1 &&
           item.currencyType == eCurrencyType::None;
}

void CmpIAPDailyItemTall::SetContent(const Ptr<PlayerDailyStoreItem>& shown, int index) {
    item = shown;
    _index = index;
    locked = IsLocked(index);
    SetActiveTo(freeNotif_Transform, IsFreeToTake(*item, index));
    SetActiveTo(LockedLabel_Label, locked);
    // Grey marks an open slot with nothing left; a locked one keeps its lock in full colour.
    WidgetEffects::UseGreyScale(Icon_Sprite, !locked && item->stockRemaining < 1);
    // Returns before the item is drawn, so a locked slot shows neither its goods nor its price.
    if (locked) return ShowLocked();
    SetItemDetails();
    IsSoldOut(*item) ? ShowSoldOut() : ShowPrice(item->currencyType, item->cost);
}

void CmpIAPDailyItemTall::OnFirstSpawn() {
    // The base goes first, so that the callback set below is the one that stays on the button.
    StoreTile::OnFirstSpawn();
    BG_KivButton->playSoundDirectFromCode = true;
    BG_KivButton->clickCallback = [this] { ClickEffect(); };
}

void CmpIAPDailyItemTall::ShowLocked() {
    Clear();
    ShowGround(GameDefinition().lockedColor);
    ShowFitted(Icon_Sprite, GameDefinition().uiAtlas, "Icon_LockedLarge", LOCK_SIDE);
    LockedLabel_Label->SetText(TextWith("ui_unlocks_at_arena", "{ID}", std::to_string(UnlockTier(_index))));
}

void CmpIAPDailyItemTall::SetItemDetails() {
    ShowReward(*item->reward, true);
    SetActiveTo(BGRadial_Transform, item->stockLimited);
    // With stock left the look from ShowReward stands; without it the upgrade bar and the sparkles
    // are put out again.
    if (item->stockRemaining > 0) return;
    SetActiveTo(UpgradeBarContainer_Transform, false);
    Sparkles_RaritySparkles->Hide();
}

void CmpIAPDailyItemTall::ClickEffect() {
    // The tile answers the touch even while the hub takes no taps, but then nothing further
    // happens.
    Pop();
    if (HubTakesTaps()) Clicked();
}

void CmpIAPDailyItemTall::Clicked() {
    if (!locked && !IsSoldOut(*item)) return PrePurchaseCostCheck();
    // Reached when the slot is locked or sold out, and both share this sound. Sold out then gives
    // a message, locked shakes the icon.
    KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    if (!locked) return Say("ui_store_out_of_stock");
    GAME::Shake(Icon_Sprite->transform, GameDefinition().lockedShake);
}

void CmpIAPDailyItemTall::PrePurchaseCostCheck() {
    const DailyOrder order{item, _index, transform, Icon_Sprite->transform};
    // A cost of 0 skips the question; from 1 on the purchase waits for the player's consent.
    if (item->cost < 1) return MakePurchase(order);
    App::QueuePopupConfirmIAPPurchase({.storeItem = item, .onConfirm = [order] { MakePurchase(order); }});
}
