/*
 * Joins the matchmaking server and the game server into one object, and passes the caller's
 * requests on to whichever of them is concerned. Both work with the same accounts and clock.
 */
#pragma once
#include "server/matches/MatchmakingServer.hpp"
#include <poll.h>

// The UDP side of the server: matchmaking and matches.
class MatchServers {
public:
    // The first port is for matchmaking only; GamePort tells which one the games got.
    MatchServers(AccountStore& accounts, const ServerClock& clock, GameServer::WriteLog writeLog,
                 uint16_t firstPort = 0)
        : games(accounts, clock, writeLog), matchmaking(accounts, games, clock, writeLog, firstPort) {}

    void Run();   // never waits
    void Watch(std::vector<pollfd>& polled) const;
    int LimitWait(int waitMs) const;   // -1 is without a limit
    std::vector<uint16_t> MatchmakingPorts() const;
    uint16_t GamePort() const { return games.Port().Port(); }
    const GameServer& Games() const { return games; }
    std::vector<MatchmakingServer::Challenge>& Challenges() { return matchmaking.challenges; }
    bool IsThere(const MatchmakingServer::Challenge& challenge) const {
        return matchmaking.IsThere(challenge);
    }
    void SlowPings(int port, int ms) { matchmaking.SlowPings(port, ms); }
    void ChangeRunning(const MatchChange& change) { games.Change(change); }
    void StageNext(const MatchStaging& staging) { matchmaking.StageNext(staging); }

private:
    // Must stay above matchmaking, whose constructor takes it: members are built in the order of
    // their declaration.
    GameServer games;
    MatchmakingServer matchmaking;
};
