#pragma once

class AccountStore;
class Api;
class ServerClock;

// Name, picture, links to other services, secrets, and coins for gems.
void AddProfileOperations(Api& api, AccountStore& accounts, const ServerClock& clock);
