// The right half of the free section: the row of items that are free one after the other.
#include "account/PlayerManager.hpp"
#include "account/UnseenRewards.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "screens/store/CmpFreeItem.hpp"
#include "screens/store/CmpIAPFreeGroup.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

constexpr float FLIGHT_PAUSE = 0.25f, SLIDE_SECONDS = 0.5f, SLIDE_DELAY = 0.07f;

static const Ptr<FreeItemData>& FreeItems() { return PlayerManager::playerData->currentFreeItemData; }

// Ends only when the chest screen has closed, so a routine that yields to it goes on after the
// player has seen the chests.
static Routine OpenChestCR(Ptr<RewardData> rewarded) {
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    ScreenOverlay::instance->ShowRewards(ChestsToOpen(rewarded->chestRewards), ScreenMain::instance->selected,
                                         nullptr, eStoreTabType::Free);
    co_yield KivUI::WaitUntilUIIsClosed<ScreenChestUnlock>();
}

// The row is built once, and after that its tiles move on with each item that is taken.
void CmpIAPFreeGroup::SetCurrentFreeItems() {
    // While a taken item is being celebrated the row is left alone, since SlideFreeItemsCR is
    // reordering the same tiles.
    if (inFreeItemJuice || !FreeItems() || FreeItems()->rewards.empty()) return;
    if (freeItemCmps.empty()) {
        const auto spawn = [this] {
            return CmpFreeItem::Spawn(FreeItemGrid_Grid->transform,
                                      [this](CmpFreeItem& cmp) { OnClickFreeItem(cmp); });
        };
        // Five rewards make five tiles in the row and a sixth, hidden one, which comes in from the
        // right at the next slide.
        std::generate_n(std::back_inserter(freeItemCmps), FreeItems()->rewards.size(), spawn);
        hiddenFreeItemCmp = spawn();
        hiddenFreeItemCmp->Hide();
        FreeItemGrid_Grid->Reposition();
        // Read after Reposition, as these are the places to which each slide brings the tiles.
        for (const auto& cmp : freeItemCmps)
            freeItemFinalPositions.emplace_back(cmp->transform->LocalPosition());
    }
    RefillFreeItems();   // the language, or what the player has of a card, may have changed
}

void CmpIAPFreeGroup::RefillFreeItems() {
    // Only the tile in front is unlocked; the others are set as locked until they have moved up.
    for (size_t place = 0; place < freeItemCmps.size(); ++place)
        if (const auto item = GetValueClampedAt(FreeItems()->rewards, int(place)))
            freeItemCmps[place]->SetContent(item, place != 0);
}

void CmpIAPFreeGroup::TickFreeItems() {
    // Tiles exist only once there was data for them, so the empty test also covers an account
    // whose free items have not arrived.
    if (freeItemCmps.empty() || inFreeItemJuice) return;
    SetActiveTo(FreeItemSubtitle_Transform, !FreeItems()->CanGetFreeItem());
    freeItemCmps[0]->ShowAsFirst(*FreeItems());
    if (freeItemCmps.size() > 1) freeItemCmps[1]->ShowAsNext();
}

void CmpIAPFreeGroup::OnClickFreeItem(CmpFreeItem& cmp) {
    if (inFreeItemJuice) return;
    // Taking needs both an unlocked tile and an account that may take one now. Any other tap
    // explains the item.
    if (!cmp.locked && FreeItems()->CanGetFreeItem()) return ClickedCollectFreeItem();
    KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    cmp.ShowInfo();
}

void CmpIAPFreeGroup::ClickedCollectFreeItem() {
    const auto stopWaiting = [self = Ref(this)] {
        if (self) self->SetWaiting(false, self->spinnerFreeItem);
    };
    // The waiting state ends before the celebration starts. The section is tested again for the
    // routine, as it may have gone while the server was asked.
    const auto take = [self = Ref(this), stopWaiting](CollectFreeItemResponse& answer) {
        const auto& rewards = answer.rewardData->rewards;
        stopWaiting();
        if (!rewards.empty()) GAME::PlaySoundForRewardType(rewards.front()->rewardType);
        if (self) GAME::RunCR(self->FreeItemJuiceCR(answer.rewardData));
        KSecrets::Tick(eSecretType::FreeGifts);
    };
    SetWaiting(true, spinnerFreeItem);
    AskStore<CollectFreeItemResponse>("rewardedAds/collectFreeItem", With<CollectFreeItemRequest>(), take,
                                      stopWaiting);
}

// Plays the stages one after the other: reveal, the tile's own effect, chests, flight, and then
// the move of the row. Each may outlast the section, so the tile is held in a Ref and tested after
// the waits before members are used again.
Routine CmpIAPFreeGroup::FreeItemJuiceCR(Ptr<RewardData> rewarded) {
    const Ref<CmpFreeItem> taken = freeItemCmps.front();
    // Both are settled before the first wait, while the tile still holds the item that was taken.
    const bool reveals = taken->item->CanShowReveal(), hasChest = !rewarded->chestRewards.empty();
    inFreeItemJuice = true;
    UnseenRewards::Add({rewarded});
    for (const auto& cmp : freeItemCmps) cmp->ScaleOutTags();
    if (reveals) co_yield Morvane::ShowItemReveal(taken->IconPosition(), taken->item, false);
    if (taken) co_yield taken->GetEffect();
    if (hasChest) co_yield OpenChestCR(rewarded);
    if (!taken) co_return;

    // The account has it before the flight lands, for the counters count up to the account.
    const ClickShield shield;
    // Goods fly only if neither a reveal nor a chest has already shown them.
    if (!hasChest && !reveals) Morvane::SpawnVisualRewards(*rewarded, taken->transform);
    PlayerManager::ProcessRewardData(*rewarded);
    if (!hasChest) co_yield Seconds{FLIGHT_PAUSE};
    // A move needs a second tile to come to the front and an item for the place that falls free at
    // the end.
    if (taken && freeItemCmps.size() > 1 && !FreeItems()->rewards.empty()) co_yield SlideFreeItemsCR();
    if (!taken) co_return;

    // The tiles have new places now, so contents and locks are set again. The new front tile is
    // unlocked but begins in the locked colour, and the flash covers its change.
    RefillFreeItems();
    freeItemCmps.front()->SetToLockedColor();
    FlashAll(freeItemCmps.front()->transform);
    // Cleared only when the row is in order, for this lets ticks, taps and refreshes reach the
    // tiles again.
    inFreeItemJuice = false;
    InnerScreenStore::instance->RefreshNewFlags();
}

// The first tile leaves to the left and is the spare one from then on.
Routine CmpIAPFreeGroup::SlideFreeItemsCR() {
    const Vec2 cell{FreeItemGrid_Grid->cellWidth, 0};
    // The spare joins the row and the taken tile becomes the spare in one step, so the number of
    // tiles never changes.
    const Ref<CmpFreeItem> taken = freeItemCmps.front(), incoming = std::exchange(hiddenFreeItemCmp, taken);
    freeItemCmps.erase(freeItemCmps.begin());
    freeItemCmps.push_back(incoming);
    incoming->SetContent(FreeItems()->rewards.back(), true);
    // With cells 100 wide and places 0, 100 and 200, the new tile starts at 300 and ends at 200,
    // while the taken one leaves for -100.
    SetLocalXY(incoming->transform, freeItemFinalPositions.back() + cell);
    incoming->Show();
    RoutineHandle slide = GAME::RunCR(taken->MoveToCR(freeItemFinalPositions.front() - cell, SLIDE_SECONDS));
    for (size_t place = 0; place < freeItemCmps.size(); ++place) {
        // Each tile starts 0.07 seconds after the one before, so the row moves like a chain.
        co_yield Seconds{SLIDE_DELAY};
        if (!taken) co_return;
        slide = GAME::RunCR(freeItemCmps[place]->MoveToCR(freeItemFinalPositions[place], SLIDE_SECONDS));
    }
    // The handle is that of the last tile. It started last and takes as long as the others, so
    // when it is done they are too.
    co_yield slide;
    if (taken) taken->Hide();
}
