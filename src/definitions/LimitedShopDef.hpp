#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Math.hpp"

struct RewardInst;

// What one shop has of an item.
struct LimitedShopItemDefJunction {
    int shopItemDefId = 0;
    int globalQuantityAvailable = 0;   // for all players together
    Vec3 displayOffset{0};

    std::string ToString() const { return "Item Id=" + std::to_string(shopItemDefId); }
};

// A few things for a few days, until they are sold out.
class LimitedShopDef : public KivDefinition {
public:
    std::string beginDate;   // 2026-01-31 18:30:00 in UTC
    std::string endDate;
    std::vector<Ptr<LimitedShopItemDefJunction>> items;

    Ptr<LimitedShopItemDefJunction> ItemJunction(int itemId) const;   // the last one with that id

    std::vector<std::string> ErrorCheck() const override;
};

class LimitedShopItemDef : public KivDefinition {
public:
    LimitedShopItemDef();

    Ptr<RewardInst> reward;
    int accountMax = 0;   // pieces that one player may have
    float cost = 0;
    eCurrencyType currency = eCurrencyType::SoftCurrency;   // None: not for sale
    std::string packageIdentifier;                          // product of the device's store
    std::string overrideNameToken;                          // these two together replace the item's own texts
    std::string overrideDescToken;
    std::string overrideTexName;

    std::vector<std::string> ErrorCheck() const override;
};

class LimitedShopDataFile : public KivJSONDefinitionFile<LimitedShopDataFile> {
public:
    std::vector<Ptr<LimitedShopDef>> limitedShopDefs;
    std::vector<Ptr<LimitedShopItemDef>> limitedShopItemDefs;
};
