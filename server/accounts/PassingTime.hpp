#pragma once
#include <cstdint>

struct Account;

// Gives the player what time has brought since they were last here: crowns, the day's bonuses, the season, quests.
void PassTime(Account& account, int64_t nowUnix);
