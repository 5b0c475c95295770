#pragma once
#include <cstdint>

struct Account;

inline constexpr int64_t DAY = 24 * 60 * 60;   // seconds

// Gives the player what time has brought since they were last here: crowns, the season, quests.
void PassTime(Account& account, int64_t nowUnix);
// The day's bonuses and offers. They begin with the answers that tell of them: what the game shows stays as it is.
void BeginDay(Account& account);
