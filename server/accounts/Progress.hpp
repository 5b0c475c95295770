#pragma once
#include "account/records/PlayerClientData.hpp"

void AddXp(PlayerClientData& player, int xp);   // and the levels that it leads to
void AddToStat(PlayerClientData& player, ePlayerStatType type, int amount);
