#pragma once
#include "account/PlayerClientData.hpp"

class Api;
struct Account;

enum class eMatchEnd { Won, Lost, Drawn };

// What a match server tells of a player's match.
struct PlayedMatch {
    eMatchEnd end = eMatchEnd::Drawn;
    bool stellar = false;   // won without a knock-out against the player
    int crowns = 0;         // collected
};

// Changes the account by a match that has ended: trophies and arena, crowns into chests, coins, statistics, and a new
// player's first steps. The game then asks for "player/checkMatchResults".
void ReckonMatch(Account& account, const PlayedMatch& match, int nowUnix);
void AddProgressOperations(Api& api);

void AddXp(PlayerClientData& player, int xp);   // and levels
void AddToStat(PlayerClientData& player, ePlayerStatType type, int amount);
