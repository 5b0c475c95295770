/*
 * Gives KV_RECORD the fields of the login and account link messages.
 */
#include "account/records/LoginRecords.hpp"
#include "engine/core/Record.hpp"

// Logins build on the plain base because the authenticated one needs a player first; linking comes
// after. The guid is marked Hidden in each list that has it.
KV_RECORD(EditorLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, name)
KV_RECORD(AndroidLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, googlePlayId, googlePlayName)
KV_RECORD(IOSLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, gameCenterId, gameCenterName)
KV_RECORD(NewAccountData, void, isNew, (guid, Hidden), isLinked)
KV_RECORD(LoadPlayerResponse, BaseServerResponse, playerData, newAccountData)
KV_RECORD(AndroidLinkAccountRequest, AuthenticatedServerRequest, (guid, Hidden), googlePlayId)
KV_RECORD(AndroidLinkAccountResponse, BaseServerResponse, platformIdInUse)
KV_RECORD(AndroidUnlinkAccountRequest, AuthenticatedServerRequest, (guid, Hidden), googlePlayId)
