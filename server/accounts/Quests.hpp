#pragma once
#include "engine/core/DateTime.hpp"

class Api;
struct Account;
struct PlayerClientData;

// "player/collectQuestReward". Quests go on with each hero that the player knocks out.
void AddQuestOperations(Api& api);

// Also forgets those that have nothing more to give.
void BeginQuests(PlayerClientData& player, DateTime now);
void CountForQuests(Account& account, int knockOuts);
