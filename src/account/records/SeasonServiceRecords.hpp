#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/RewardRecords.hpp"

// Seasons, quests, and rewards for coming back.

struct FetchSeasonInstRequest : AuthenticatedServerRequest {
    bool watchedCountdown = false;   // to the new season
};
struct FetchSeasonInstResponse : BaseServerResponse {
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
};

struct StartDailyChallengeRequest : AuthenticatedServerRequest {};
struct StartDailyChallengeResponse : BaseServerResponse {
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    int64_t newSoftCurrencyBalance = 0;
};

struct CollectSeasonChallengeRequest : AuthenticatedServerRequest {
    int schemaId = 0;
};
struct CollectSeasonChallengeResponse : BaseServerResponse {
    bool seasonNotActive = false;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    int spGained = 0;
};

// Rewards of levels, for everybody and for holders of a pass; past the last level there are two more of these tracks.
enum class eSeasonTrack { None, Basic, Premium, OverdriveBasic, OverdrivePremium };   // sent as a number

struct SeasonRewardPlace {
    eSeasonTrack track{};   // none: of a finished week
    int level = 0;          // which has brought it

    auto operator<=>(const SeasonRewardPlace&) const = default;
};

struct CollectPendingSeasonRewardsRequest : AuthenticatedServerRequest {};
struct CollectPendingSeasonRewardsResponse : BaseServerResponse {
    bool noRewards = false;
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    std::vector<SeasonRewardPlace> places;   // of its rewards, one by one
};

struct PurchaseSeasonTierBoostRequest : AuthenticatedServerRequest {
    int seasonId = 0;
};
struct PurchaseSeasonTierBoostResponse : BaseServerResponse {
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    int spAmount = 0;
    int newHardCurrencyBalance = 0;
};

struct PurchaseSeasonChestRequest : AuthenticatedServerRequest {
    int seasonId = 0;
};
struct PurchaseSeasonChestResponse : BaseServerResponse {
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct PurchaseSeasonPassForGemsRequest : AuthenticatedServerRequest {
    int passDefId = 0;
};
struct PurchaseSeasonPassForGemsResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    Ptr<PlayerSeasonInst> seasonInst = Ptr<PlayerSeasonInst>::Make();
};

struct CollectQuestRewardRequest : AuthenticatedServerRequest {
    int questId = 0;   // of the quest's schedule
};
struct CollectQuestRewardResponse : BaseServerResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct CollectDailyBonusInitiativeRequest : AuthenticatedServerRequest {
    int DBIId = 0;
};
struct CollectDailyBonusInitiativeResponse : BaseServerResponse {
    Ptr<RewardData> reward = Ptr<RewardData>::Make();
    Ptr<DailyBonusInitiativeData> bonusData = Ptr<DailyBonusInitiativeData>::Make();
};
