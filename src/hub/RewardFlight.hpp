#pragma once
#include <functional>

// How rewards fly to where the player will find them.
struct RewardFlight {
    int countOverride = -1;   // pips for each reward; -1: by its amount
    float timeMult = 1;
    bool spawnBubble = true;   // for what has no counter
    std::function<void()> onFirstDeath;
    bool waitUntilNoPopups = false;
};
