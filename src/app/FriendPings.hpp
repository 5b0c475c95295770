#pragma once

// Asks every few seconds who of the friends is there, and whether there are new ones.
class FriendPings {
public:
    void Tick(float dt);

private:
    float friendRefreshTimer = 0;   // seconds since the last one
};
