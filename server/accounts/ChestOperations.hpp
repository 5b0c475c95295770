#pragma once
#include "account/records/CollectionRecords.hpp"

class Api;
struct Account;

// Chests on the home page: filled with crowns, by gems, by advertisements, and opened.
void AddChestOperations(Api& api);

// Fills the first chests that are not full. What is left of the crowns is lost when all are.
void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns);

// An empty chest behind the others, at the player's tier.
Ptr<ChestInst> AddChest(Account& account, int chestDefId);
