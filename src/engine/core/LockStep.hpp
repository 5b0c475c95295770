#pragma once
#include "engine/core/UniqueFd.hpp"
#include <cstdint>
#include <functional>
#include <string>

// Keeps a game with fixed steps in step with the local server and with the other games on it: the server's
// time stands still until all of them have ended their frame.
class LockStep {
public:
    // Moves every web transfer as far as it goes without waiting; true when all requests are sent.
    using MoveTransfers = std::function<bool()>;

    // The first frame ends when so many games have joined. The first game's clock becomes the server's, and its
    // random numbers choose the server's.
    LockStep(const std::string& serverUrl, int gamesInAll, int64_t unixMs);

    // Comes back when the server has run on and what it sent has been read.
    void EndFrame(const MoveTransfers& moveTransfers);

private:
    bool HasGo();

    UniqueFd socket;
};
