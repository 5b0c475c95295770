#pragma once

class Api;
struct PlayerClientData;

// Decks, and the cards and skins in them.
void AddDeckOperations(Api& api);

// Wildcards of the rarity stand in for cards that are missing. False when that is not enough, or the coins are not.
bool UpgradeCard(PlayerClientData& player, int cardDefId);
