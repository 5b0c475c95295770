/*
 * Answers the requests that open, fill and list a player's chests. Opening one chest or all of
 * them runs through OpenChests, which takes the whole price first and then removes, counts and
 * rolls each chest in turn. OpenOne wraps it for a single chest and treats a null chest as a
 * refusal. Idle crowns and watched advertisements do not open chests but hand crowns to
 * PourCrowns. Responses carry the chests as they stand after the change.
 */
#include "server/accounts/ChestOperations.hpp"
#include "account/FirstDecks.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"
#include "server/accounts/StoreStock.hpp"

constexpr int HAPPY_STREAK = 5;   // wins in a row: a good moment to ask for a rating

Ptr<ChestInst> AddChest(Account& account, int chestDefId) {
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chestDefId);
    const int tier = account.player.tier;
    int goal = def->numCrownsToOpen + int(def->crownGrowth * float(tier));
    if (def->openCrownMax > 0) goal = std::min(goal, def->openCrownMax);
    const auto chest = Ptr<ChestInst>::Make(ChestInst{++account.lastChestId, chestDefId, tier, 0, goal});
    account.player.chests.push_back(chest);
    return chest;
}

// The list is taken by value because the loop erases from player.chests, and player/openAllChests
// passes that very list.
std::vector<Ptr<OpenChestData>> OpenChests(Account& account, std::vector<Ptr<ChestInst>> chests) {
    PlayerClientData& player = account.player;
    int cost = 0;
    for (const auto& chest : chests) cost += chest->CostToFill();
    // One payment covers the lot, so either each chest given is opened or none is. An empty result
    // tells the caller that nothing was opened.
    if (!Spend(player, eCurrencyType::HardCurrency, cost)) return {};
    std::vector<Ptr<OpenChestData>> opened;
    for (const auto& chest : chests) {
        std::erase(player.chests, chest);
        CountForChallenges(player, eSeasonChallengeType::OpenChests, 1);
        // A new player's flow goes on with each chest: 1 to 2, 3 to 4, 5 to 6.
        if (player.newFtueStep < 6 && player.newFtueStep % 2 == 1)
            EquipFirstDeck(player.teams, ++player.newFtueStep);
        // The roll comes after the step above, so RollChest and GiveRewards see the player with
        // the new step and the chest already gone from the list.
        opened.push_back(Ptr<OpenChestData>::Make(
            GiveRewards(player, RollChest(player, *chest, account.Now()), account.Now()), chest->chestDefId));
    }
    return opened;
}

// The list of chests is filled in on a refusal too, so the game can correct what it shows.
template <class Response>
static void OpenOne(Account& account, const Ptr<ChestInst>& chest, Response& response) {
    const auto opened = chest ? OpenChests(account, {chest}) : std::vector<Ptr<OpenChestData>>();
    response.success = !opened.empty();
    if (response.success) response.rewardData = opened.front()->rewardData;
    response.chests = account.player.chests;
}

void AddChestOperations(Api& api) {
    api.AddForPlayer<ChestOpenRequest, ChestRewardResponse>(
        "player/openChest", [](Account& account, auto& request, auto& response) {
            const auto chest = Find(account.player.chests, &ChestInst::id, request.chestId);
            // A chest that still lacks crowns is turned into null here, so this request cannot
            // spend gems on filling it.
            OpenOne(account, chest && chest->IsFull() ? chest : nullptr, response);
            response.showRateUs = response.success && account.winningStreak >= HAPPY_STREAK;
            response.newFtueStep = account.player.newFtueStep;
        });
    // Chests wait for crowns here, not for a clock: to rush one is to pay for these, and none is ever locked.
    const auto payAndOpen = [](Account& account, auto& request, auto& response) {
        // Unlike player/openChest this does not ask whether the chest is full, since OpenChests
        // charges for what is missing.
        OpenOne(account, Find(account.player.chests, &ChestInst::id, request.chestId), response);
    };
    api.AddForPlayer<FinishProgressOnChestRequest, FinishProgressOnChestResponse>(
        "player/finishChestProgress", payAndOpen);
    api.AddForPlayer<ChestRequest, ChestRewardResponse>("player/rushChest", payAndOpen);
    api.AddForPlayer<ChestRequest, ChestResponse>(
        "player/unlockChest", [](Account& account, auto& request, auto& response) {
            // Nothing changes here. The answer tells whether the chest exists.
            response.success = bool(Find(account.player.chests, &ChestInst::id, request.chestId));
            response.chests = account.player.chests;
        });
    api.AddForPlayer<AuthenticatedServerRequest, ChestResponse>(
        "player/abandonChest", [](Account& account, auto&, auto& response) {
            auto& chests = account.player.chests;
            // Chests are cut from the end of the list. AddChest appends, so the ones added last go
            // first.
            if (chests.size() > PlayerManager::MAX_CHEST_SLOTS) chests.resize(PlayerManager::MAX_CHEST_SLOTS);
            response.chests = chests;
        });
    api.AddForPlayer<OpenAllChestsRequest, OpenAllChestsResponse>(
        "player/openAllChests", [](Account& account, auto&, auto& response) {
            const PlayerClientData& player = account.player;
            response.data = OpenChests(account, player.chests);
            // Success is read from the list after the attempt, so it also holds when there were no
            // chests to begin with.
            response.success = player.chests.empty();
            response.newHardCurrencyBalance = player.hardCurrency;
        });
    api.AddForPlayer<CollectIdleCrownsRequest, CollectIdleCrownsResponse>(
        "player/collectIdleCrowns", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            // The store is emptied as it is read, so a repeated request pours 0 crowns.
            response.numIdleCrowns = std::exchange(player.numIdleCrowns, 0);
            PourCrowns(player.chests, response.numIdleCrowns);
            response.chests = player.chests;
        });
    api.AddForPlayer<WatchedAdRushChestRequest, WatchedAdRushChestResponse>(
        "rewardedAds/watchedAdToRushChest", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            // This has to come before chestRushesLeft is read below, or the player would be judged
            // by counts that are due for renewal.
            RenewVideos(player, account.lastSeenUnix);
            const auto open = std::find_if(player.chests.begin(), player.chests.end(),
                                           [](auto& chest) { return !chest->IsFull(); });
            // When each chest is already full the request is refused, and the player keeps the
            // rush for later.
            response.success = GetAdsConfig().canWatchAdToRushChest && open != player.chests.end() &&
                               player.currentAdData->chestRushesLeft > 0;
            if (response.success) {
                --player.currentAdData->chestRushesLeft;
                ++player.currentAdData->totalWatches;
                response.updatedInst = *open;
                PourCrowns(player.chests, GetAdsConfig().watchAdCrownAmount);
            }
            response.ourEntry = player.currentAdData;
        });
}
