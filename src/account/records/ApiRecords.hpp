#pragma once
#include <cstdint>
#include <string>
#include <vector>

inline constexpr const char* API_VERSION = "1.0.4";

// What game and account server send each other around every operation. Field names are the JSON keys.

struct BaseServerRequest {
    int requestId = 0;
    std::string version;
    std::string function;
};

struct AuthenticatedServerRequest : BaseServerRequest {
    uint32_t playerId = 0;
    std::string authToken;
};

struct BaseServerResponse {
    bool success = false;
    int64_t serverTime = 0;                  // unix seconds; every answer sets the game's clock
    int64_t maintenanceStartUnixTime = -1;   // -1: none planned
    int64_t newVersionStartUnixTime = -1;
    std::string newAuthToken;   // empty: the old one stays
    std::string errorDesc;
    int errorResult = 0;
};

// What became of a request whose answers were all lost.
struct LostAnswerRequest : AuthenticatedServerRequest {
    int lostId = 0;   // of its first attempt
};
struct LostAnswerResponse : BaseServerResponse {
    bool wasCarriedOut = false;
    std::string answer;   // JSON, as it was lost
};

// Conditions that concern the whole application; they may come instead of any answer.
struct SpecialCaseServerResponse {
    bool inMaintenance = false;
    bool highLoad = false;
    bool invalidSession = false;
    bool versionMismatch = false;
    std::string currentServerVersion;
    bool error = false;
    bool localizedMessage = false;   // `message` is a token
    std::string message;
    bool banned = false;
    std::string bannedPlayerCode;
};

struct StaticFileInfoItem {
    std::string name;
    std::string hash;   // MD5, 32 lower-case digits
    uint64_t size = 0;

    bool operator==(const StaticFileInfoItem&) const = default;
};

struct VersionCheckRequest : BaseServerRequest {
    std::string platform;
};

struct CheckVersionResponse : BaseServerResponse {
    bool invalidPlatform = false;
    std::vector<StaticFileInfoItem> staticData;
};
