#pragma once
#include "account/records/CollectionRecords.hpp"

struct PlayerClientData;
struct RewardedAdsConfig;

// Rules of chests that game and server both follow.

// Fills the first chests that are not full. What is left of the crowns is lost when all are.
void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns);
// So many crowns a match can bring, energy aside: none in training, and no more than the emptiest chest needs. Without a
// chest there is no limit.
int MostCrownsOfMatch(const PlayerClientData& player);
const RewardedAdsConfig& GetAdsConfig();
