#pragma once
#include "account/records/CollectionRecords.hpp"

struct RewardedAdsConfig;

// Rules of chests that game and server both follow.

// Fills the first chests that are not full. What is left of the crowns is lost when all are.
void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns);
const RewardedAdsConfig& GetAdsConfig();
