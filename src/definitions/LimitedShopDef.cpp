/*
 * Describes shops that are open between two dates, and the items they offer. A shop refers to an
 * item by id through a junction, which also holds the quantity, so the item's own record can serve
 * several shops.
 */
#include "definitions/LimitedShopDef.hpp"
#include "account/records/RewardRecords.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(LimitedShopItemDefJunction, void, shopItemDefId, globalQuantityAvailable, displayOffset)
KV_RECORD(LimitedShopDef, KivDefinition, beginDate, endDate, items)
KV_RECORD(LimitedShopItemDef, KivDefinition, reward, accountMax, cost, currency, packageIdentifier,
          overrideNameToken, overrideDescToken, overrideTexName)
KV_RECORD(LimitedShopDataFile, void, limitedShopDefs, limitedShopItemDefs)

Ptr<LimitedShopItemDefJunction> LimitedShopDef::ItemJunction(int itemId) const {
    // Searching from the back makes the last junction win when an id is listed twice.
    const auto item =
        std::find_if(items.rbegin(), items.rend(), [&](auto& i) { return i->shopItemDefId == itemId; });
    return item == items.rend() ? nullptr : *item;
}

std::vector<std::string> LimitedShopDef::ErrorCheck() const {
    // The dates must be readable before they can be compared, so a bad one ends the check. Equal
    // dates pass.
    if (!IsDate(beginDate) || !IsDate(endDate)) return {"a date is none like 2026-01-31 18:30:00"};
    if (ReadDate(endDate) < ReadDate(beginDate)) return {"it ends before it begins"};
    DefinitionProblems problems;
    for (const auto& item : items) problems.UnlessEnabled<LimitedShopItemDef>(item->shopItemDefId, "items");
    return problems.found;
}

// Every item starts with a reward object, because ErrorCheck dereferences it. RewardInst is only
// declared in the header, so it has to be made here.
LimitedShopItemDef::LimitedShopItemDef() : reward(Ptr<RewardInst>::Make()) {}

std::vector<std::string> LimitedShopItemDef::ErrorCheck() const { return RewardCheck(*reward); }
