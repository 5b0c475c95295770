#pragma once
#include <cstdint>

struct Account;

// Gives the player what time has brought since they were last here: crowns, a new day's store, the season.
void PassTime(Account& account, int64_t nowUnix);
