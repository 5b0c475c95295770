#pragma once
#include "engine/core/Ptr.hpp"
#include <string>

class AccountStore;
class Api;
class LimitedShopItemDef;
struct Account;

// What the store sells for coins and gems, and what it gives away. Games send ids; prices and stock are known here.
void AddStoreOperations(Api& api, AccountStore& accounts);

// Takes the item that this product of the phones' stores pays for from the open shop's stock. None: not to be had.
Ptr<LimitedShopItemDef> TakeLimitedProduct(Account& account, AccountStore& accounts,
                                           const std::string& product);
