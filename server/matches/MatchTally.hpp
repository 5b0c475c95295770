#pragma once
#include <vector>

// What one player has done in a match, as challenges ask for it.
struct MatchTally {
    std::vector<int> playedCards;
    int abilities = 0, ultimates = 0;   // the ultimates count among the abilities
    int troopKnockOuts = 0;
    float heroDamage = 0, castleDamage = 0;   // dealt
};
