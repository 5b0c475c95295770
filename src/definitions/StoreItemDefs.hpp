#pragma once
#include "content/KivDefinition.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Math.hpp"

struct PlayerVIPData;
struct RewardInst;

// What the store sells besides its offers.

struct IAPBannerData {
    bool enabled = false;
    Color bgColor;
    int fontColor = 0;     // an eLabelColorType
    int strokeColor = 0;   // an eLabelStrokeType
    std::string token;
};

// Hard currency for real money.
class IAPStarShardItemDef : public KivDefinition {
public:
    std::string identifier;   // product of the device's store
    std::string iconName;
    std::string logUSDAmount = "0.00";
    int amount = 0;
    int bonusAmount = 0;   // on top, the first time
    Ptr<IAPBannerData> bannerData;

    std::string NameToken() const { return "shard_bundle_name_" + std::to_string(id); }
    std::vector<std::string> ErrorCheck() const override;
};

// Soft currency for the hard one.
class IAPGoldItemDef : public KivDefinition {
public:
    std::string iconName;
    int amount = 0;
    int starShardCost = 0;
    int sortOrder = 0;
    Ptr<IAPBannerData> bannerData;

    std::string Name() const;
    std::vector<std::string> ErrorCheck() const override;
};

class IAPChestDef : public KivDefinition {
public:
    int chestDefId = 0;   // has the price, too
    int sortOrder = 0;
    bool showCanContainCardsFromAnywhere = false;
    Color canContainColor = Color::WHITE;
    Color canContainStrokeColor = Color::BLACK;

    std::vector<std::string> ErrorCheck() const override;
};

enum class eDailyStoreItemType {
    None,
    SoftCurrency,
    HardCurrency,
    HeroCard,
    TroopCard,
    ArenaChest,
    NonHeroCard,
    SpellCard,
    WildCardOfRarity,
    COUNT
};

class IAPDailyShopItemDef : public KivDefinition {
public:
    eCurrencyType currencyType = eCurrencyType::SoftCurrency;   // None: free
    int cost = 0;
    float unownedModifier = 0;   // of the price, for what the player does not own yet
    eDailyStoreItemType itemType = eDailyStoreItemType::None;
    int stock = 0;   // -1: without limit
    int amount = 0;
    int defId = -1;   // of the hero, troop, chest or spell; -1: the server chooses
    eRarityType rarity = eRarityType::Common;
    bool playerTierLimited = false;

    std::vector<std::string> ErrorCheck() const override;
};

enum class eDailyStoreItemDateType { None, DayOfWeek, SpecificDate };

class IAPDailyShopItemSet : public KivDefinition {
public:
    eDailyStoreItemDateType dateType = eDailyStoreItemDateType::None;
    std::string date;   // Monday, or 2026-01-31
    std::vector<int> itemDefIds = std::vector<int>(6, -1);

    std::vector<std::string> ErrorCheck() const override;
};

struct ShopSkinDef {
    int id = 0;
    int majorSkinId = 0;
    int minorSkinId = 0;
};

struct ShopSkinDefOverride {
    std::string date;   // 2026-01-31
    int majorSkinId = 0;
    int minorSkinId = 0;
};

// Up to three rewards for players who have spent much.
class VipBundleDef : public KivDefinition {
public:
    int milestone = 0;   // VIP shards
    eRewardType reward1Type = eRewardType::None;
    int reward1DefId = 0;
    int reward1Amount = 0;
    int reward1Tier = -1;
    eRewardType reward2Type = eRewardType::None;
    int reward2DefId = 0;
    int reward2Amount = 0;
    int reward2Tier = -1;
    eRewardType reward3Type = eRewardType::None;
    int reward3DefId = 0;
    int reward3Amount = 0;
    int reward3Tier = -1;

    std::vector<Ptr<RewardInst>> Rewards() const;   // the main one first
    bool CanCollect(const PlayerVIPData& vip) const;
    std::vector<std::string> ErrorCheck() const override;
};
