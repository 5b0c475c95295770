/*
 * Makes a tile for each skin in the day's stock that has a definition, and keeps the countdown to
 * the next stock going.
 */
#include "screens/store/CmpIAPSkinGroup.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"
#include "screens/store/CmpIAPSkin.hpp"

KV_RECORD(CmpIAPSkinGroup, StoreSection)

void CmpIAPSkinGroup::Init() {
    const auto& forSale = PlayerManager::DailyStore().skins;
    // The slot is the place in the stock, not in the row: if slot 1 has no definition, the two
    // tiles carry 0 and 2.
    for (size_t slot = 0; slot < forSale.size(); ++slot)
        if (const auto skin = KivDefinition::LookupDefinition<SkinDef>(forSale[slot]->skinDefId))
            NextTile<CmpIAPSkin>().SetContent(skin, int(slot));
    LayOut();
    CountToNewStock();
}
