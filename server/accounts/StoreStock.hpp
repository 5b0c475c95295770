#pragma once
#include <cstdint>

struct PlayerClientData;

// A new day's items, skins and videos, the chest that videos fill, and the row of free items.
void Restock(PlayerClientData& player, int64_t nowUnix);
