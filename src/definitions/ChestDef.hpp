#pragma once
#include "account/records/RewardRecords.hpp"
#include "content/KivDefinition.hpp"
#include "engine/core/Math.hpp"

// What a chest of some tier holds of one thing.
struct ChestAmounts {
    int amount;
    int smallest, largest;   // as shown: "x8" when largest is not above smallest, else "x8 - 12"
};

// Chances: from 1 on it is always in the chest, 0 is never.
struct ChestCurrencyReward {
    float chance = 0;
    float baseAmount = 0;     // at tier 1
    float growthAmount = 0;   // more for each tier above
    float variance = 0;       // at most this part more
    int maxAmount = 0;        // 0: without limit

    ChestAmounts GetAmountsForTier(float tier) const;
};

struct ChestCardReward {
    float chance = 0;
    int uniqueMin = 0;
    int uniqueMax = 0;
    int baseAmount = 0;
    float growthAmount = 0;
    float variance = 0;
    int maxAmount = 0;
    int wildcardChance = 0;               // percent
    float wildcardAmountMultiplier = 0;   // wildcards per card of baseAmount

    ChestAmounts GetAmountsForTier(float tier) const;
};

class ChestDef : public KivDefinition {
public:
    static constexpr int ID_MAGIC = 5;
    static constexpr int ID_HERO = 6;
    static constexpr int ID_GODDESS = 7;
    static constexpr int ID_POWER = 17;
    static constexpr int ID_FIRST_CHEST_TUTORIAL_ID = 28;

    eCurrencyType currencyType = eCurrencyType::SoftCurrency;   // None: not for sale
    int cost = 0;
    std::string icon;
    int skinId = 0;                                 // of its model
    std::vector<Ptr<RewardInst>> overrideRewards;   // in place of what the server would roll
    Color color;
    eRarityType rarity = eRarityType::Common;
    int openTime = 0;   // seconds
    int numCrownsToOpen = 0;
    float crownGrowth = 0;
    int openCrownMax = 0;
    bool arenaTiered = false;
    int cardOverrideChance = 0;   // percent
    int guaranteedOverrideAmount = 0;
    int adsRequired = 0;
    ChestCurrencyReward goldRewards;
    ChestCurrencyReward starShardRewards;
    std::vector<ChestCardReward> cardRewards;   // by rarity

    std::string GetNameToken() const { return "chest_name_" + std::to_string(id); }
    std::string GetLocalizedName() const;
    std::string GetLargeAndroidNotifIcon() const;   // of notifications about this chest
    std::string GetTooltip() const;
    bool CanGiveWildcards(int& amount) const;   // those that surely come with its cards
    // Makes its page tell of these rewards, and of nothing else.
    void Promise(const std::vector<Ptr<RewardInst>>& rewards);

    std::string ToString() const override;
    std::vector<std::string> ErrorCheck() const override;
};
