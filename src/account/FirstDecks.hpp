#pragma once
#include "account/records/PlayerClientData.hpp"

// A new player cannot edit a deck yet: with each of the first chests every deck page grows by its cards. The step is the
// one that the opening has led to; others change nothing.
inline void EquipFirstDeck(const std::vector<Ptr<TeamInst>>& teams, int newFtueStep) {
    for (const auto& team : teams) {
        if (newFtueStep == 2) team->equippedCardsDefIds = {5, 26, -1, -1, -1, -1};
        if (newFtueStep == 4) team->equippedCardsDefIds = {5, 26, 6, -1, -1, -1};
        if (newFtueStep == 6) team->equippedCardsDefIds = {5, 26, 6, 7, 41, 46};
    }
}
