/*
 * Lists the fields of the basic server records for KV_RECORD, each with its base record, or void
 * where there is none.
 */
#include "account/records/ApiRecords.hpp"
#include "engine/core/Record.hpp"

// The names double as JSON keys, so renaming a field changes what is exchanged with the server.
// Inherited fields are left to the base's own entry.
KV_RECORD(BaseServerRequest, void, requestId, version, function)
KV_RECORD(AuthenticatedServerRequest, BaseServerRequest, playerId, (authToken, Hidden))
KV_RECORD(BaseServerResponse, void, success, serverTime, maintenanceStartUnixTime, newVersionStartUnixTime,
          (newAuthToken, Hidden), errorDesc, errorResult)
KV_RECORD(LostAnswerRequest, AuthenticatedServerRequest, lostId)
KV_RECORD(LostAnswerResponse, BaseServerResponse, wasCarriedOut, answer)
KV_RECORD(SpecialCaseServerResponse, void, inMaintenance, highLoad, invalidSession, versionMismatch,
          currentServerVersion, error, localizedMessage, message, banned, bannedPlayerCode)
KV_RECORD(StaticFileInfoItem, void, name, hash, size)
KV_RECORD(VersionCheckRequest, BaseServerRequest, platform)
KV_RECORD(CheckVersionResponse, BaseServerResponse, invalidPlatform, staticData)
