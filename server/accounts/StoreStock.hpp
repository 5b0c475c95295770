#pragma once
#include <cstdint>

struct PlayerClientData;

// A new day's items, skins and videos, the chest that videos fill, and the row of free items.
void Restock(PlayerClientData& player, int64_t nowUnix);

// Whether a purchase that tells until when its stock was for sale means what is for sale now. 0: whatever that is.
bool MeansThisStock(const PlayerClientData& player, int64_t expiresAtUnix);
