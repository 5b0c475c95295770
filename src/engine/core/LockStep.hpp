#pragma once
#include "engine/core/UniqueFd.hpp"
#include <cstdint>
#include <string>

// Keeps a game with fixed steps in step with the local server and with the other games on it: the server's time
// stands still until all of them have ended their frame.
class LockStep {
public:
    // The first frame ends when so many games have joined. The first game's clock becomes the server's.
    LockStep(const std::string& serverUrl, int gamesInAll, int64_t unixMs);

    // Comes back when the server has run on. Its answers to this frame's requests are there then, for
    // WebRequest::Deliver to show them in the next one.
    void EndFrame();

    bool IsConnected() const { return bool(socket); }   // without a server the game runs on alone

private:
    UniqueFd socket;
};
