/*
 * Makes a tile for each slot of the player's daily store, and can also tell from the data alone,
 * with no tile made, whether something free is waiting.
 */
#include "screens/store/CmpIAPDailyGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "engine/core/Record.hpp"
#include "screens/store/CmpIAPDailyItemTall.hpp"

KV_RECORD(CmpIAPDailyGroup, StoreSection)

bool CmpIAPDailyGroup::HasFreeItemToCollect() {
    const auto& items = PlayerManager::DailyStore().items;
    for (size_t slot = 0; slot < items.size(); ++slot)
        if (CmpIAPDailyItemTall::IsFreeToTake(*items[slot], int(slot))) return true;
    return false;
}

void CmpIAPDailyGroup::Init() {
    const auto& items = PlayerManager::DailyStore().items;
    // The position in the list is the slot number that a purchase sends, so skipping an item must
    // not shift it.
    for (size_t slot = 0; slot < items.size(); ++slot)
        NextTile<CmpIAPDailyItemTall>().SetContent(items[slot], int(slot));
    LayOut();
    CountToNewStock();
}
