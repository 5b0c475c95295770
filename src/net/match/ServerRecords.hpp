#pragma once
#include <cfloat>
#include <cstdint>
#include <string>
#include <vector>

struct ServerSettings {
    std::string serverAddress;   // IPv4 or IPv6
    uint16_t serverPort = 0;
};

struct ServerData {
    std::vector<ServerSettings> matchMakingServers;
    std::vector<std::string> staticUrls;
};

// What is known of one matchmaking server after the last round of pings. Sent as it is when a connection fails.
struct PingServerResults {
    std::string address;
    int port = 0;
    int sentPings = 0;
    int pingCount = 0;   // answers
    int serverIndex = 0;
    double lowestRoundTripTime = DBL_MAX;   // ms
    float pingTimeoutTimer = 0;             // seconds since the last ping or answer
    bool completed = false;
};
