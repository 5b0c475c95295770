#pragma once
#include <cstdint>

struct Account;
struct RewardedAdsConfig;

const RewardedAdsConfig& GetAdsConfig();

// Gives the player what time has brought since they were last here: crowns, a new day's store, the season.
void PassTime(Account& account, int64_t nowUnix);
