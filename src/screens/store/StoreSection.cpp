/*
 * Lays out a row of reusable tiles and counts down in its header. An Init takes its tiles through
 * NextTile and ends with LayOut, which removes the surplus and readies the count for the next
 * Init. The row's geometry is renewed when its length changes.
 */
#include "screens/store/StoreSection.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widget.hpp"
#include "screens/store/CmpIAPTopper.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(StoreSection, KivCmp, Topper_CmpIAPTopper, ContentScroll_ScrollView, ContentGrid_Grid,
          ContentGrid_Transform)

constexpr float ROW_HEIGHT = 480, MARGIN = 16;

void StoreSection::AdjustScrollViewSize() {
    ScrollView& row = *ContentScroll_ScrollView;
    const float width = KivUI::cachedSize.x;
    const float tilesWidth = float(tiles.size()) * ContentGrid_Grid->cellWidth;
    const bool fits = tilesWidth <= width;
    ContentGrid_Grid->GetComponent<Widget>()->SetSize(RowLength(), int(ContentGrid_Grid->cellHeight));
    row.DisableSpring();
    // The row's position and the clip offset go back to zero together, which returns the scroll to
    // its start.
    row.transform->SetLocalPosition({0, row.transform->LocalPosition().y, 0});
    row.OwnPanel()->SetClipOffset(Vec2(0));
    row.OwnPanel()->SetClipRange({0, 0, width, ROW_HEIGHT});
    row.SetEnabled(!fits);
    // Half the overhang plus the margin brings the start of the row into view. Five tiles of 300
    // on a width of 1000 give (1500 - 1000) / 2 + 16 = 266. A row that fits stays at 0 and can't
    // be scrolled.
    const float firstInset = (tilesWidth - width) / 2 + MARGIN;
    ContentGrid_Transform->SetLocalPosition({fits ? 0 : firstInset, 0, 0});
    row.UpdateBounds();
}

void StoreSection::LayOut() {
    // If six tiles were there and this Init filled four, the last two are destroyed.
    for (; tiles.size() > filled; tiles.pop_back()) tiles.back()->Destroy();
    filled = 0;
    CachedLastTime.reset();
    ContentGrid_Grid->Reposition();
    // With the same number of tiles the scroll position is kept. A changed screen width alone
    // isn't noticed here, so it takes a direct call of AdjustScrollViewSize.
    if (ContentGrid_Grid->GetComponent<Widget>()->Width() != RowLength()) AdjustScrollViewSize();
}

int StoreSection::RowLength() const {
    return int(float(tiles.size()) * ContentGrid_Grid->cellWidth + 2 * MARGIN);
}

void StoreSection::CountToNewStock() {
    const int seconds = KivApiServer::GetSecondsUntil(PlayerManager::DailyStore().expiresAtUnixTimestamp);
    // Writes the header once per changed second; LayOut empties the stored number to force a new
    // text.
    if (std::exchange(CachedLastTime, seconds) == seconds) return;
    Topper_CmpIAPTopper->SetTimeString(seconds >= 0 ? ToTimeLeftString(TimeSpan::FromSeconds(seconds))
                                                    : KivLoc::GetText("ui_daily_items_next_login"));
}
