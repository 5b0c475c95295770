#pragma once
#include <cstdint>

struct PlayerClientData;

// What the store has for a player changes only when the game hears of it, so that all it shows can be had.

void Restock(PlayerClientData& player, int64_t nowUnix);         // at a login, with what follows
void RenewVideos(PlayerClientData& player, int64_t nowUnix);     // a new day's, and the chest that they fill
void FillFreeItems(PlayerClientData& player, int64_t nowUnix);   // the row, after one was taken
