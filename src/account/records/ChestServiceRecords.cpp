/*
 * Lists the fields of the chest requests and answers for KV_RECORD.
 */
#include "account/records/ChestServiceRecords.hpp"
#include "engine/core/Record.hpp"

// chestId is listed once, here; the open and finish requests inherit it and list nothing.
// ChestRewardResponse names chests itself because it derives from BaseServerResponse, not from
// ChestResponse.
KV_RECORD(ChestRequest, AuthenticatedServerRequest, chestId)
KV_RECORD(ChestOpenRequest, ChestRequest)
KV_RECORD(FinishProgressOnChestRequest, ChestRequest)
KV_RECORD(ChestResponse, BaseServerResponse, chests)
KV_RECORD(ChestRewardResponse, BaseServerResponse, chests, rewardData, newFtueStep, showRateUs)
KV_RECORD(FinishProgressOnChestResponse, ChestResponse, rewardData)
KV_RECORD(OpenAllChestsRequest, AuthenticatedServerRequest)
KV_RECORD(OpenAllChestsResponse, BaseServerResponse, data, newHardCurrencyBalance)
KV_RECORD(CollectIdleCrownsRequest, AuthenticatedServerRequest)
KV_RECORD(CollectIdleCrownsResponse, BaseServerResponse, numIdleCrowns, chests)
KV_RECORD(WatchedAdRushChestRequest, AuthenticatedServerRequest, instToRush)
KV_RECORD(WatchedAdRushChestResponse, BaseServerResponse, ourEntry, updatedInst)
