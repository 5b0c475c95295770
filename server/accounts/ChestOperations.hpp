#pragma once
#include "account/ChestRules.hpp"

class Api;
struct Account;
struct OpenChestData;

// Chests on the home page: filled with crowns, by gems, by advertisements, and opened.
void AddChestOperations(Api& api);

// Pays for the crowns that the chests lack. None is opened when the player cannot.
std::vector<Ptr<OpenChestData>> OpenChests(Account& account, std::vector<Ptr<ChestInst>> chests);

// An empty chest behind the others, at the player's tier.
Ptr<ChestInst> AddChest(Account& account, int chestDefId);
