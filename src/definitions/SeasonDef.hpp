#pragma once
#include "content/KivDefinition.hpp"
#include "engine/core/DateTime.hpp"

class SeasonRewardDef;
enum class eSeasonSaleType;

// Some card that the season's chest holds.
struct SeasonChestCardOverride {
    int cardDefId = 0;   // -1: none
};

struct SeasonWeeklyReward {
    int rewardDefId = 0;
};

// One step past the last level, for players with a season pass.
struct SeasonOverdrivePremiumRewards {
    int spRequired = 0;
    int rewardDefId = 0;

    Ptr<SeasonRewardDef> RewardDef() const;
};

// Some weeks in which players collect season points (SP) and climb through rewards.
class SeasonDef : public KivDefinition {
public:
    std::string visualSeasonNumber;   // as players know it
    std::string startDate;            // 2026-01-31; the hour is the same for all seasons
    std::string endDate;
    int seasonChestDefId = 0;
    std::vector<SeasonChestCardOverride> seasonChestCardOverrides;
    std::vector<SeasonWeeklyReward> weeklyChallengeRewards;
    int tierUpAmount = 0;      // levels of one boost
    int tierUpLevelCost = 0;   // hard currency for each of them
    int spPerCrown = 0;
    int dailyGoldReward = 0;
    int dailySPReward = 0;
    int overdriveBasicSpRequired = 0;
    int overdriveBasicRewardDefId = 0;
    std::vector<SeasonOverdrivePremiumRewards> premiumRewards;
    int heroId = 0;
    int skinId = 0;
    int themeId = 0;   // from 1 on: the season that had these texts and pictures first

    DateTime startDateTime, endDateTime;
    Ptr<SeasonDef> nextSeasonDef;   // none after the last

    int BoostLevels(int level) const;                                      // that one boost adds to it
    int Price(eSeasonSaleType item, int usualPrice, DateTime now) const;   // less during a sale
    int CurrentWeekNumber(DateTime now) const;                             // from 1 on
    int TimeUntilNextDailyChallenge(DateTime now) const;                   // seconds; -1 after the season
    int TimeUntilNextWeeklyChallenges(DateTime now) const;                 // seconds; 0 in the last week
    std::string NextSeasonDefInTime() const;
    std::string NextSeasonDefDailyInTime() const;

    int Theme() const { return themeId > 0 ? themeId : id; }   // the number in names of texts and pictures
    std::string Name() const;
    std::string Desc() const;
    std::string Subtitle() const;
    std::string SmallIcon() const { return "Season_" + std::to_string(Theme()); }

    std::string ToString() const override;
    std::vector<std::string> ErrorCheck() const override;
};
