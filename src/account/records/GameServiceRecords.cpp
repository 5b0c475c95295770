/*
 * Gives KV_RECORD the fields of the server list, time and log messages.
 */
#include "account/records/GameServiceRecords.hpp"
#include "engine/core/Record.hpp"

// The error and memory logs build on the unauthenticated base and therefore list guid and pId
// themselves, with guid marked Hidden.
KV_RECORD(GetServerListResponse, BaseServerResponse, serverData)
KV_RECORD(TimeSyncRequest, AuthenticatedServerRequest, checkIdleCrowns, platform)
KV_RECORD(SyncTimeResponse, BaseServerResponse, staticData, idleCrowns)
KV_RECORD(LogErrorRequest, BaseServerRequest, (guid, Hidden), pId, logMessage, stackTrace, userInfo,
          platformName, platformBundleName, buildNumber)
KV_RECORD(LowMemoryWarningRequest, BaseServerRequest, (guid, Hidden), pId, appRunningDuration, userInfo)
KV_RECORD(LogFailedToConnectRequest, AuthenticatedServerRequest, selectedServerIndex, pingResults, debugLog)
