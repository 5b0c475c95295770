#pragma once
#include "engine/core/UniqueFd.hpp"
#include <cstdint>
#include <string>

class Api;
class ServerClock;
class StaticFiles;

// What belongs to no account: the version check, the list of servers and the reports of games.
class GameService {
public:
    GameService(std::string url, StaticFiles& files, const ServerClock& clock)
        : url(std::move(url)), files(files), clock(clock) {}

    void AddTo(Api& api);

private:
    // Where games will look for opponents. Nobody answers there yet: to a game such a server is out of reach.
    struct MatchPort {
        UniqueFd socket;
        uint16_t port = 0;
    };
    static MatchPort TakeMatchPort();

    std::string url;
    StaticFiles& files;
    const ServerClock& clock;
    MatchPort matchPorts[2] = {TakeMatchPort(), TakeMatchPort()};
};
