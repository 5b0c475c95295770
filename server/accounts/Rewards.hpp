#pragma once
#include "account/records/PlayerClientData.hpp"
#include "engine/core/DateTime.hpp"

Ptr<RewardInst> MakeReward(eRewardType type, int defId, int amount);

// Adds the rewards to the account and tells the game what that has changed: cards and balances as they are after these
// rewards and before the chests among them, whose contents tell their own. So each can be shown by itself.
// Those of a prize name it, for its tile to show what it has brought.
Ptr<RewardData> GiveRewards(PlayerClientData& player, std::vector<Ptr<RewardInst>> rewards, DateTime now,
                            const std::string& prize = "");

// Takes the price from the account, if the player has it. What has no currency is free; money is not paid here.
bool Spend(PlayerClientData& player, eCurrencyType currency, int cost);

// The same reward told once more, after other changes: with what the player has of it now.
void Renew(RewardData& told, const PlayerClientData& player);

// The newest emotes are in the battle's menu: each takes the place of the one that has been there longest.
void PlaceEmotes(PlayerClientData& player);

// What the chest turns out to hold for that player, by its definition and tier.
std::vector<Ptr<RewardInst>> RollChest(const PlayerClientData& player, const ChestInst& chest, DateTime now);

// More of a card at its last level does nothing, so whoever draws one leaves those out while there are others.
void LeaveOutFinished(const PlayerClientData& player, std::vector<int>& cardDefIds);
