#pragma once

struct PlayerClientData;

// Crowns that the player may still earn in matches. Game and server reckon with the same rules.
int MostCrowns(const PlayerClientData& player);   // that come back by themselves
// They do so at fixed times of the hour, the same for everybody. Answers whether one of these has passed.
bool RegainCrowns(PlayerClientData& player, int64_t nowUnix);
