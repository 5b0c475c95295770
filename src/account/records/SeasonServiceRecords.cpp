/*
 * Ties the messages about seasons, quests and daily bonuses to the record system, which carries
 * their listed fields between the program and the server. Requests build on
 * AuthenticatedServerRequest and responses on BaseServerResponse. Many of the responses bring a
 * whole seasonInst back rather than single changes to it.
 */
#include "account/records/SeasonServiceRecords.hpp"
#include "engine/core/Record.hpp"

// After the struct come its base and then the fields that it adds. A field has to be named here as
// well as in the struct to be sent.
KV_RECORD(FetchSeasonInstRequest, AuthenticatedServerRequest, watchedCountdown)
KV_RECORD(FetchSeasonInstResponse, BaseServerResponse, seasonInst)
KV_RECORD(StartDailyChallengeRequest, AuthenticatedServerRequest)
KV_RECORD(StartDailyChallengeResponse, BaseServerResponse, seasonInst, newSoftCurrencyBalance)
KV_RECORD(CollectSeasonChallengeRequest, AuthenticatedServerRequest, schemaId)
KV_RECORD(CollectSeasonChallengeResponse, BaseServerResponse, seasonNotActive, seasonInst, spGained)
KV_RECORD(CollectPendingSeasonRewardsRequest, AuthenticatedServerRequest)
KV_RECORD(CollectPendingSeasonRewardsResponse, BaseServerResponse, noRewards, seasonInst, rewardData)
KV_RECORD(PurchaseSeasonTierBoostRequest, AuthenticatedServerRequest, seasonId)
KV_RECORD(PurchaseSeasonTierBoostResponse, BaseServerResponse, seasonInst, spAmount, newHardCurrencyBalance)
KV_RECORD(PurchaseSeasonChestRequest, AuthenticatedServerRequest, seasonId)
KV_RECORD(PurchaseSeasonChestResponse, BaseServerResponse, seasonInst, rewardData)
KV_RECORD(CollectQuestRewardRequest, AuthenticatedServerRequest, questId)
KV_RECORD(CollectQuestRewardResponse, BaseServerResponse, rewardData)
KV_RECORD(CollectDailyBonusInitiativeRequest, AuthenticatedServerRequest, DBIId)
KV_RECORD(CollectDailyBonusInitiativeResponse, BaseServerResponse, reward, bonusData)
