/*
 * Lists the fields of the reward records for KV_RECORD. RewardData can nest: an entry of its
 * chestRewards has a rewardData of its own, which readers such as AddContents follow down.
 */
#include "account/RewardRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(RewardInst, void, rewardType, defId, amount, tier, iconName, nameLocToken, oldAmount,
          generatedFromRandomCardOfRarity, generatedAmount)
KV_RECORD(RewardData, void, valid, rewards, chestRewards, serverSoftCurrencyBalance,
          serverHardCurrencyBalance, updatedSoftCurrencyBalance, updatedHardCurrencyBalance, updatedCards,
          skins, emotes, profileIcons, wildcards, quests, seasonInst)
KV_RECORD(ChestRewardData, void, defId, rewardData)
KV_RECORD(OpenChestData, void, rewardData, chestDefId)
KV_RECORD(EndOfSeasonRewardData, void, seasonDefId, rewardData)
