#pragma once
#include "account/PlayerClientData.hpp"

// Adds the rewards to the account and tells the game what that has changed.
Ptr<RewardData> GiveRewards(PlayerClientData& player, std::vector<Ptr<RewardInst>> rewards);

std::vector<Ptr<RewardInst>> RollChest(const PlayerClientData& player, const ChestInst& chest);

Ptr<RewardInst> MakeReward(eRewardType type, int defId, int amount);
