/*
 * Fills the club's section with milestone tiles and, once the section is centred, lets their bars
 * catch up with the account. Init sorts and fills the tiles, which start at the points this device
 * saw last. OnCentered compares those points with the account's and either counts up or goes
 * straight to the tip.
 */
#include "screens/store/CmpIAPVipGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/ScrollView.hpp"
#include "hub/ClickShield.hpp"
#include "screens/store/CmpIAPVIP.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(CmpIAPVipGroup, StoreSection)

constexpr float FILL_SECONDS = 1, NEXT_BAR_SECONDS = 0.2f, CENTER_SECONDS = 0.2f;

// What can be collected has the lowest milestones, so it comes first; what has been collected comes last.
void CmpIAPVipGroup::Init() {
    // The flag holds for one call: exchange clears it as it is read. The tiles keep their
    // milestones and only redraw their state.
    if (std::exchange(ignoreInitSort, false)) {
        for (size_t place = 0; place < tiles.size(); ++place) TileAt<CmpIAPVIP>(place).Refresh();
        return;
    }
    auto defs = DefManager::shopDefsFile->vipBundleDefs;
    // false sorts before true, then the lower milestone wins: 100 (collected), 500 and 300 become
    // 300, 500, 100.
    std::ranges::stable_sort(defs, {}, [](const auto& def) {
        return std::pair(Contains(PlayerManager::Vip().collectedIds, def->id), def->milestone);
    });
    for (const auto& def : defs)
        if (def->enabled) NextTile<CmpIAPVIP>().SetContent(def);
    LayOut();
}

void CmpIAPVipGroup::OnCentered() {
    if (PlayerManager::persistentDeviceData->seenVIPShardAmount == PlayerManager::Vip().shards)
        TryShowingTip();
    else
        GAME::RunCR(FillUpCR());
}

Routine CmpIAPVipGroup::FillUpCR() {
    const Ref<CmpIAPVipGroup> self = this;
    // Optional, so that it can be lifted before the tip appears; leaving early lifts it too.
    std::optional<ClickShield> shield(std::in_place);
    AdjustScrollViewSize();   // back to the start
    for (size_t place = 0; place < tiles.size(); ++place) {
        const Ref<CmpIAPVIP> tile = &TileAt<CmpIAPVIP>(place);
        if (!tile->IsInProgress()) continue;
        // Bars start 0.2 seconds apart and run for a second, so they overlap. The row moves only
        // to a tile that has just reached its milestone.
        tile->FillUp(FILL_SECONDS, [row = ContentScroll_ScrollView, tile] {
            if (!tile->IsInProgress() && row->IsActiveAndEnabled())
                WidgetExtensions::CenterOn(row, tile->transform, CENTER_SECONDS);
        });
        co_yield Seconds{NEXT_BAR_SECONDS};
        if (!self) co_return;
    }
    // Saved after the last bar has started. If the section goes away earlier, the old amount stays
    // and the count is repeated next time.
    PlayerManager::persistentDeviceData->seenVIPShardAmount = PlayerManager::Vip().shards;
    PlayerManager::persistentDeviceData->Save();
    shield.reset();
    TryShowingTip();
}

void CmpIAPVipGroup::TryShowingTip() {
    if (!TutorialManager::InAnyTutorial() && !tiles.empty())
        TipTours::ShowOnce(SeenFlag::FirstTimeSeeingVIPScreen, {{"milestone", {tiles.front()->transform}}});
}
