#include "account/records/LoginRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(EditorLoadPlayerRequest, BaseServerRequest, guid, language, name)
KV_RECORD(AndroidLoadPlayerRequest, BaseServerRequest, guid, language, googlePlayId, googlePlayName)
KV_RECORD(IOSLoadPlayerRequest, BaseServerRequest, guid, language, gameCenterId, gameCenterName)
KV_RECORD(NewAccountData, void, isNew, guid, isLinked)
KV_RECORD(LoadPlayerResponse, BaseServerResponse, playerData, newAccountData)
KV_RECORD(AndroidLinkAccountRequest, AuthenticatedServerRequest, guid, googlePlayId)
KV_RECORD(AndroidLinkAccountResponse, BaseServerResponse, platformIdInUse)
KV_RECORD(AndroidUnlinkAccountRequest, AuthenticatedServerRequest, guid, googlePlayId)
