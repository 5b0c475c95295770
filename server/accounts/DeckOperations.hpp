#pragma once

class Api;

// Decks, and the cards and skins in them.
void AddDeckOperations(Api& api);
