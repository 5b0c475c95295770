#pragma once

class AccountStore;
class Api;
class MatchServers;

// What a player may see of the others: profiles and leaderboards.
void AddOtherPlayerOperations(Api& api, AccountStore& accounts, const MatchServers& matches);
