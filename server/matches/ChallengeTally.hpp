#pragma once
#include <vector>

// What one player has done in a match, as challenges ask for it.
struct ChallengeTally {
    std::vector<int> playedCards, usedAbilities;   // ids, once for each time
    int ultimates = 0;                             // they are among the abilities
    int troopKnockOuts = 0, ultimateKnockOuts = 0;
    float heroDamage = 0, castleDamage = 0;   // dealt
};
