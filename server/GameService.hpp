#pragma once
#include <cstdint>
#include <string>
#include <vector>

class Api;
class StaticFiles;

// The version check, the list of servers, their time, and the reports of games.
class GameService {
public:
    GameService(std::string url, std::vector<uint16_t> matchmakingPorts, StaticFiles& files)
        : url(std::move(url)), matchmakingPorts(std::move(matchmakingPorts)), files(files) {}

    void AddTo(Api& api);

private:
    std::string url;
    std::vector<uint16_t> matchmakingPorts;
    StaticFiles& files;
};
