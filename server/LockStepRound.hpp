#pragma once
#include "engine/core/UniqueFd.hpp"
#include <poll.h>
#include <string_view>
#include <vector>

// The games that go in step with the server. Each says "step" at the end of its frame and begins the next one
// when the server says "go".
class LockStepRound {
public:
    // The first step waits until so many games have joined.
    void Join(UniqueFd socket, int gamesInAll);

    bool IsOn() const { return !games.empty(); }
    bool AllHaveStepped() const;
    void Go();

    void Watch(std::vector<pollfd>& polled);
    void Move(const std::vector<pollfd>& polled);   // a game that has ended leaves the round here

private:
    struct Game {
        UniqueFd socket;
        bool hasStepped = false;
    };

    std::vector<Game> games;
    int missing = 0;
    size_t firstPolled = 0;
};
