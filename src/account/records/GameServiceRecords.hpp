/*
 * Messages for finding a server, keeping time and static data in step, and reporting trouble on
 * the device.
 */
#pragma once
#include "account/records/ApiRecords.hpp"
#include "net/match/ServerRecords.hpp"

// "game/...": the servers and their time.

struct GetServerListResponse : BaseServerResponse {
    // Held by value, so it is there even when the answer brought nothing.
    ServerData serverData;
};

struct TimeSyncRequest : AuthenticatedServerRequest {
    bool checkIdleCrowns = false;
    std::string platform;
};

struct SyncTimeResponse : BaseServerResponse {
    std::vector<StaticFileInfoItem> staticData;
    int idleCrowns = 0;
};

struct LogErrorRequest : BaseServerRequest {
    // The sender is named by these two fields, as the base is not the authenticated one.
    std::string guid;
    uint32_t pId = 0;
    std::string logMessage;
    std::string stackTrace;
    std::string userInfo;
    std::string platformName;
    std::string platformBundleName;
    int buildNumber = 0;
};

struct LowMemoryWarningRequest : BaseServerRequest {
    std::string guid;
    uint32_t pId = 0;
    float appRunningDuration = 0;   // seconds
    std::string userInfo;
};

struct LogFailedToConnectRequest : AuthenticatedServerRequest {
    int selectedServerIndex = 0;
    // Measurements go along with the chosen index, so the choice can be compared with them.
    std::vector<PingServerResults> pingResults;
    std::vector<std::string> debugLog;
};
