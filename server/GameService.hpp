#pragma once
#include "engine/core/UniqueFd.hpp"
#include <cstdint>
#include <string>

class Api;
class StaticFiles;

// What belongs to no account: the version check, the list of servers and the reports of games.
class GameService {
public:
    GameService(std::string url, StaticFiles& files) : url(std::move(url)), files(files) {}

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
    MatchPort matchPorts[2] = {TakeMatchPort(), TakeMatchPort()};
};
