#pragma once
class AccountStore;
class Api;

// What the store sells for coins and gems, and what it gives away. Games send ids; prices and stock are known here.
void AddStoreOperations(Api& api, AccountStore& accounts);
