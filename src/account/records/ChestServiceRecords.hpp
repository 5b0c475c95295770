#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// Everything that fills and opens chests.

struct ChestRequest : AuthenticatedServerRequest {
    int64_t chestId = 0;
};
struct ChestOpenRequest : ChestRequest {};
struct FinishProgressOnChestRequest : ChestRequest {};

struct ChestResponse : BaseServerResponse {
    std::vector<Ptr<ChestInst>> chests;   // all that the player holds now
};

struct ChestRewardResponse : BaseServerResponse {
    std::vector<Ptr<ChestInst>> chests;
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
    int newFtueStep = -1;   // -1: no change
    bool showRateUs = false;
};

struct FinishProgressOnChestResponse : ChestResponse {
    Ptr<RewardData> rewardData = Ptr<RewardData>::Make();
};

struct OpenAllChestsRequest : AuthenticatedServerRequest {};
struct OpenAllChestsResponse : BaseServerResponse {
    std::vector<Ptr<OpenChestData>> data;
    int64_t newHardCurrencyBalance = 0;
};

struct CollectIdleCrownsRequest : AuthenticatedServerRequest {};
struct CollectIdleCrownsResponse : BaseServerResponse {
    int numIdleCrowns = 0;
    std::vector<Ptr<ChestInst>> chests;
};

struct WatchedAdRushChestRequest : AuthenticatedServerRequest {
    Ptr<ChestInst> instToRush;   // left empty: the crowns go to the first chest that is not full
};
struct WatchedAdRushChestResponse : BaseServerResponse {
    Ptr<AdData> ourEntry = Ptr<AdData>::Make();
    Ptr<ChestInst> updatedInst = Ptr<ChestInst>::Make();
};
