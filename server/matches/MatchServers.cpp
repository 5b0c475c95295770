/*
 * Lets one poll loop serve matchmaking and games: Watch adds their sockets, LimitWait shortens the
 * wait, and Run then handles both.
 */
#include "server/matches/MatchServers.hpp"

// Lost packets are sent again, and silent games noticed, while Run is called.
constexpr int KEEP_ALIVE_MS = 50;

void MatchServers::Run() {
    matchmaking.Run();
    games.Run();
}

void MatchServers::Watch(std::vector<pollfd>& polled) const {
    polled.push_back({games.Port().Socket(), POLLIN, 0});
    for (int i = 0; i < MatchmakingServer::PORTS; ++i)
        polled.push_back({matchmaking.Port(i).Socket(), POLLIN, 0});
}

int MatchServers::LimitWait(int waitMs) const {
    int most = matchmaking.IsInUse() || games.Port().IsInUse() ? KEEP_ALIVE_MS : waitMs;
    // A negative wait has no limit, so min alone would prefer it to a real one: with -1, nobody
    // connected and a step due in 20 ms, the result is 20.
    if (const auto step = games.MsToNextStep()) most = std::min(most < 0 ? *step : most, *step);
    return waitMs < 0 ? most : std::min(waitMs, most);
}

std::vector<uint16_t> MatchServers::MatchmakingPorts() const {
    std::vector<uint16_t> ports;
    for (int i = 0; i < MatchmakingServer::PORTS; ++i) ports.push_back(matchmaking.Port(i).Port());
    return ports;
}
