#include "server/accounts/ChestOperations.hpp"
#include "account/ChestServiceRecords.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "server/Api.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"

static bool IsFull(const ChestInst& chest) { return chest.progress >= chest.goal; }

static int CostToFill(const ChestInst& chest) {
    return IsFull(chest) ? 0
                         : int(std::ceil(float(chest.goal - chest.progress) *
                                         DefManager::chestDataFile->gemCostPerCrown));
}

static Ptr<ChestInst> FindChest(const PlayerClientData& player, int64_t id) {
    for (const auto& chest : player.chests) {
        if (chest->id == id) return chest;
    }
    return nullptr;
}

Ptr<ChestInst> AddChest(Account& account, int chestDefId) {
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chestDefId);
    const int tier = account.player.tier;
    int goal = def->numCrownsToOpen + int(def->crownGrowth * float(tier));
    if (def->openCrownMax > 0) goal = std::min(goal, def->openCrownMax);
    const auto chest = Ptr<ChestInst>::Make(ChestInst{++account.lastChestId, chestDefId, tier, 0, goal});
    account.player.chests.push_back(chest);
    return chest;
}

void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns) {
    for (const auto& chest : chests) {
        const int poured = std::clamp(chest->goal - chest->progress, 0, crowns);
        chest->progress += poured;
        crowns -= poured;
    }
}

static Ptr<RewardData> Open(PlayerClientData& player, const Ptr<ChestInst>& chest) {
    std::erase(player.chests, chest);
    // A new player's flow goes on with each chest: 1 to 2, 3 to 4, 5 to 6.
    if (player.newFtueStep < 6 && player.newFtueStep % 2 == 1) ++player.newFtueStep;
    return GiveRewards(player, RollChest(*chest));
}

void AddChestOperations(Api& api) {
    api.AddForPlayer<ChestOpenRequest, ChestRewardResponse>(
        "player/openChest", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const Ptr<ChestInst> chest = FindChest(player, request.chestId);
            const int stepBefore = player.newFtueStep;
            response.success = chest && IsFull(*chest);
            if (response.success) response.rewardData = Open(player, chest);
            if (player.newFtueStep != stepBefore) response.newFtueStep = player.newFtueStep;
            response.chests = player.chests;
        });
    api.AddForPlayer<FinishProgressOnChestRequest, FinishProgressOnChestResponse>(
        "player/finishChestProgress", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const Ptr<ChestInst> chest = FindChest(player, request.chestId);
            response.success = chest && CostToFill(*chest) <= player.hardCurrency;
            if (response.success) {
                player.hardCurrency -= CostToFill(*chest);
                response.rewardData = Open(player, chest);
            }
            response.chests = player.chests;
        });
    api.AddForPlayer<OpenAllChestsRequest, OpenAllChestsResponse>(
        "player/openAllChests", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            int cost = 0;
            for (const auto& chest : player.chests) cost += CostToFill(*chest);
            response.success = !player.chests.empty() && cost <= player.hardCurrency;
            if (response.success) {
                player.hardCurrency -= cost;
                for (const auto& chest : std::vector(player.chests)) {
                    response.data.push_back(Ptr<OpenChestData>::Make(Open(player, chest), chest->chestDefId));
                }
            }
            response.newHardCurrencyBalance = player.hardCurrency;
        });
    api.AddForPlayer<CollectIdleCrownsRequest, CollectIdleCrownsResponse>(
        "player/collectIdleCrowns", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            response.numIdleCrowns = std::exchange(player.numIdleCrowns, 0);
            PourCrowns(player.chests, response.numIdleCrowns);
            response.chests = player.chests;
        });
    api.AddForPlayer<WatchedAdRushChestRequest, WatchedAdRushChestResponse>(
        "rewardedAds/watchedAdToRushChest", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            const auto open = std::find_if(player.chests.begin(), player.chests.end(),
                                           [](auto& chest) { return !IsFull(*chest); });
            response.success = open != player.chests.end() && player.currentAdData->chestRushesLeft > 0;
            if (response.success) {
                --player.currentAdData->chestRushesLeft;
                ++player.currentAdData->totalWatches;
                response.updatedInst = *open;
                PourCrowns(player.chests, GetAdsConfig().watchAdCrownAmount);
            }
            response.ourEntry = player.currentAdData;
        });
}
