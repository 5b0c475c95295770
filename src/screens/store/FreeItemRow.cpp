/*
 * Runs a row of free items of which only the first can be taken. Refresh builds the tiles once and
 * later only refills them, and Tick keeps the first two up to date. A tap on a free item leads
 * through Take to the server, and TakeCR then hands over the reward and lets SlideCR move the row
 * on by one. While taking holds that routine, Refresh and Tick keep off the tiles. One spare tile
 * beyond the row is reused for each slide, so none are created after the start.
 */
#include "screens/store/FreeItemRow.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ListExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/store/CmpFreeItem.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/StoreRequest.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"

KV_RECORD(FreeItemRow, Component, FreeItemSubtitle_Transform, FreeItemSpinner_Transform, FreeItemGrid_Grid)

constexpr float FLIGHT_PAUSE = 0.25f, SLIDE_SECONDS = 0.5f, SLIDE_DELAY = 0.07f;

// A reference to the account's own pointer, so each call sees the items as they are at that
// moment, also after a collect.
static const Ptr<FreeItemData>& FreeItems() { return PlayerManager::playerData->currentFreeItemData; }

void FreeItemRow::OnCreated() { spinner = CmpSpinner::Spawn(FreeItemSpinner_Transform); }

// Its tiles are made once, and after that they move on with each item that is taken.
void FreeItemRow::Refresh() {
    if (taking || !FreeItems() || FreeItems()->rewards.empty()) return;
    if (tiles.empty()) {
        const auto spawn = [this] {
            return CmpFreeItem::Spawn(FreeItemGrid_Grid->transform,
                                      [this](CmpFreeItem& tile) { Click(tile); });
        };
        // The number of tiles is fixed here by the first list that isn't empty.
        std::generate_n(std::back_inserter(tiles), FreeItems()->rewards.size(), spawn);
        spare = spawn();
        spare->Hide();
        FreeItemGrid_Grid->Reposition();
        // The grid lays the tiles out once, and their positions are kept as the targets for later
        // slides. The spare has no place of its own.
        for (const auto& tile : tiles) places.emplace_back(tile->transform->LocalPosition());
    }
    Refill();   // the language, or what the player has of a card, may have changed
}

// Only the first tile is filled with false, as the one that can be taken. A place without an item
// keeps what it shows.
void FreeItemRow::Refill() {
    for (size_t place = 0; place < tiles.size(); ++place)
        if (const auto item = GetValueClampedAt(FreeItems()->rewards, int(place)))
            tiles[place]->SetContent(item, place != 0);
}

void FreeItemRow::Tick() {
    // The tiles exist only once there was item data, so this test also covers the calls to
    // FreeItems below.
    if (tiles.empty() || taking) return;
    SetActiveTo(FreeItemSubtitle_Transform, !FreeItems()->CanGetFreeItem());
    tiles[0]->ShowAsFirst(*FreeItems());
    if (tiles.size() > 1) tiles[1]->ShowAsNext();
}

// A tile further along, or the first one before its time, only explains itself.
void FreeItemRow::Click(CmpFreeItem& tile) {
    if (!tile.locked && FreeItems()->CanGetFreeItem()) return Take();
    KivAudio::PlaySound(eSoundFXType::UI_MenuNochest);
    tile.ShowInfo();
}

void FreeItemRow::Take() {
    // Turns off the spinner that Take turns on. It runs when the answer arrives, and is also given
    // to AskStore as its last callback.
    const auto stopWaiting = [self = Ref(this)] {
        if (self) self->spinner->SetActiveTo(false);
    };
    const auto take = [self = Ref(this), stopWaiting](CollectFreeItemResponse& answer) {
        const auto& rewards = answer.rewardData->rewards;
        stopWaiting();
        if (!rewards.empty()) GAME::PlaySoundForRewardType(rewards.front()->rewardType);
        // Keeping the handle is what makes Refresh and Tick stand back until the routine is done.
        if (self) self->taking = GAME::RunCR(self->TakeCR(answer.rewardData));
        KSecrets::Tick(eSecretType::FreeGifts);
    };
    spinner->SetActiveTo(true);
    AskStore(Asking<CollectFreeItemResponse>("rewardedAds/collectFreeItem", With<CollectFreeItemRequest>()),
             take, stopWaiting);
}

// A card is ticked off when it has been seen, anything else before it leaves the tile.
Routine FreeItemRow::TakeCR(Ptr<RewardData> rewarded) {
    // Blocks taps for as long as the routine lives, on every way out of it.
    const ClickShield shield;
    const Ref<CmpFreeItem> taken = tiles.front();
    // Read before the first wait, since the tile may be gone after it.
    const bool reveals = taken->item->CanShowReveal();
    for (const auto& tile : tiles) tile->ScaleOutTags();
    if (!reveals) co_yield taken->GetEffect();
    if (!rewarded->chestRewards.empty()) KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    // The reward is handed over even if the tile has vanished meanwhile; it just has no place to
    // come from.
    co_yield HandOverRewards(rewarded, {.from = taken ? taken->Icon() : Ref<Transform>(),
                                        .returnTab = ScreenMain::instance->selected,
                                        .storeTab = eStoreTabType::Free});
    if (taken && reveals) co_yield taken->GetEffect();
    co_yield Seconds{FLIGHT_PAUSE};
    if (taken && tiles.size() > 1 && !FreeItems()->rewards.empty()) co_yield SlideCR();
    if (!taken) co_return;

    // Refill treats the new first tile as open, so the locked colour has to be set after it.
    Refill();
    tiles.front()->SetToLockedColor();
    FlashAll(tiles.front()->transform);
    InnerScreenStore::instance->RefreshNewFlags();
}

// The first tile leaves to the left and is the spare one from then on.
Routine FreeItemRow::SlideCR() {
    const Vec2 cell{FreeItemGrid_Grid->cellWidth, 0};
    // With tiles A, B, C and the spare D, the row becomes B, C, D and A is the new spare.
    const Ref<CmpFreeItem> taken = tiles.front(), incoming = std::exchange(spare, taken);
    tiles.erase(tiles.begin());
    tiles.push_back(incoming);
    incoming->SetContent(FreeItems()->rewards.back(), true);
    // The incoming tile starts one cell to the right of the last place, so that it slides in like
    // the others.
    SetLocalXY(incoming->transform, places.back() + cell);
    incoming->Show();
    RoutineHandle slide = GAME::RunCR(taken->MoveToCR(places.front() - cell, SLIDE_SECONDS));
    for (size_t place = 0; place < tiles.size(); ++place) {
        co_yield Seconds{SLIDE_DELAY};
        if (!taken) co_return;
        slide = GAME::RunCR(tiles[place]->MoveToCR(places[place], SLIDE_SECONDS));
    }
    // The slides all take equally long, so the one started last also ends last, and waiting for it
    // covers them all.
    co_yield slide;
    // Hidden only after it has left the row, ready to come in again on the right.
    if (taken) taken->Hide();
}
