#pragma once
#include <cstdint>

class Api;
class ServerClock;
struct PlayerClientData;
struct PlayerSeasonInst;

// Season points, what they lead to, and challenges that bring them.
void AddSeasonOperations(Api& api, const ServerClock& clock);

// Puts the player into the running season, with the challenges of its weeks so far. What was left to collect in the
// season before comes as a reward.
void BeginSeason(PlayerClientData& player, int64_t nowUnix);

void AddSeasonPoints(PlayerSeasonInst& season, int points);
