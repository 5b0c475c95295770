#pragma once

class AccountStore;
class Api;
class ServerClock;

// Name, picture, links to other services, secrets, and other players' profiles.
void AddProfileOperations(Api& api, AccountStore& accounts, const ServerClock& clock);
