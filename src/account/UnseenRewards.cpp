/*
 * Holds the rewards of the latest answer that had any until they are processed. Add flattens them
 * into a list, and Process hands them to PlayerManager one at a time.
 */
#include "account/UnseenRewards.hpp"
#include "account/PlayerManager.hpp"

void UnseenRewards::Add(const std::vector<Ptr<RewardData>>& rewards) {
    std::vector<Ptr<RewardData>> added;
    for (const auto& reward : rewards) {
        if (!reward->valid) continue;
        added.push_back(reward);
        // A chest's contents follow directly behind the reward that brought the chest, to be
        // handed over as a step of their own.
        for (const auto& chest : reward->chestRewards) added.push_back(chest->rewardData);
    }
    // An answer without valid rewards must not push out those still waiting.
    if (added.empty()) return;
    // Has to come before the assignment, which would otherwise discard rewards that are not yet in
    // the account.
    Process();
    waiting = std::move(added);
}

// The loop removes nothing itself: it relies on ProcessRewardData to take the front reward out of
// waiting. Passing a new one-element vector keeps that reward alive meanwhile.
void UnseenRewards::Process() {
    while (!waiting.empty()) PlayerManager::ProcessRewardData(std::vector{waiting.front()});
}
