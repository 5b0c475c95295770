#pragma once
#include "content/KivDefinition.hpp"
#include "definitions/SharedEnums.hpp"

struct RewardInst;

// The store's offers. The server chooses who gets which, and when.

enum class eIAPOfferType { Hero, Value };

class IAPOfferDef : public KivDefinition {
public:
    eIAPOfferType offerType = eIAPOfferType::Hero;
    int offerTypeDefId = -1;   // of the hero offer or value bundle
    std::string bgName;        // texture of the bundle "store"
    std::string infoBoxIcon;
    std::string titleToken;

    std::vector<std::string> ErrorCheck() const override;
};

// The packages for players who have spent that much.
struct IAPPackageSpendTier {
    std::vector<int> packageIds;
    float minPurchaseAmount = 0;
};

class IAPHeroOfferDef : public KivDefinition {
public:
    int heroCardId = 0;
    std::vector<IAPPackageSpendTier> packageSpendTiers;

    std::vector<std::string> ErrorCheck() const override;
};

class IAPHeroPackageDef : public KivDefinition {
public:
    std::string identifier;   // product of the device's store
    std::string logUSDAmount = "0.00";
    int savingPercent = -1;   // below 1: not shown
    int purchaseLimit = -1;
    std::vector<Ptr<RewardInst>> rewards;

    std::vector<std::string> ErrorCheck() const override;
};

class IAPValueBundleDef : public KivDefinition {
public:
    std::string identifier;   // product of the device's store
    std::string description_token;
    std::string logUSDAmount = "0.00";
    int savingPercent = -1;     // below 1: not shown
    std::string savingsToken;   // in place of the percentage
    bool suppressNames = false;
    std::vector<Ptr<RewardInst>> rewards;

    // The game's alone, in OfferPurchase.cpp. Buys it for that timed offer, and opens its chests.
    void MakePurchase(int scheduleType, int scheduleId, std::function<void()> failed = nullptr,
                      std::function<void()> postChestRewards = nullptr) const;
    std::vector<std::string> ErrorCheck() const override;
};

enum class eIAPOfferVisibilityStatType {
    None,
    PlayerStat,
    TotalSpend,
    MaxSinglePurchase,
    CardUsage,
    AccountAgeDays,
    OwnsCard,
    DoesntOwnCard,
    GoldBalance,
    ShardBalance,
    COUNT
};
enum class eIAPCompareOperator { GreaterThanOrEqualTo, LessThanOrEqualTo };

// Which players get an offer.
struct IAPOfferVisibilityDef {
    eIAPOfferVisibilityStatType visibleStat = eIAPOfferVisibilityStatType::None;
    ePlayerStatType playerStat = ePlayerStatType::None;
    int compareValue = 0;
    int cardDefId = -1;
    eIAPCompareOperator compareOperator = eIAPCompareOperator::GreaterThanOrEqualTo;
};

// Begins when a player does something.
class IAPEventOfferDef : public KivDefinition {
public:
    int offerDefId = 0;
    int durationMinutes = 0;
    int purchaseLimit = 0;
    std::vector<IAPOfferVisibilityDef> visibleConditions;

    std::vector<std::string> ErrorCheck() const override;
};

struct IAPPossibleOfferDef {
    int offerDefId = 0;
    std::vector<IAPOfferVisibilityDef> visibleConditions;
};

// Begins at its time.
class IAPScheduledOfferDef : public KivDefinition {
public:
    int durationMinutes = 0;
    int purchaseLimit = 0;
    std::string startTime;   // 2026-01-31 18:30:00 in UTC
    std::vector<IAPPossibleOfferDef> possibleOffers;

    std::vector<std::string> ErrorCheck() const override;
};
