#pragma once
#include "account/ChestRules.hpp"

class Api;
struct Account;

// Chests on the home page: filled with crowns, by gems, by advertisements, and opened.
void AddChestOperations(Api& api);

// An empty chest behind the others, at the player's tier.
Ptr<ChestInst> AddChest(Account& account, int chestDefId);
