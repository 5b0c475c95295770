#include "account/records/LoginRecords.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Record.hpp"
#include <random>

KV_RECORD(EditorLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, name)
KV_RECORD(AndroidLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, googlePlayId, googlePlayName)
KV_RECORD(IOSLoadPlayerRequest, BaseServerRequest, (guid, Hidden), language, gameCenterId, gameCenterName)
KV_RECORD(NewAccountData, void, isNew, (guid, Hidden), isLinked)
KV_RECORD(LoadPlayerResponse, BaseServerResponse, playerData, newAccountData)
KV_RECORD(AndroidLinkAccountRequest, AuthenticatedServerRequest, (guid, Hidden), googlePlayId)
KV_RECORD(AndroidLinkAccountResponse, BaseServerResponse, platformIdInUse)
KV_RECORD(AndroidUnlinkAccountRequest, AuthenticatedServerRequest, (guid, Hidden), googlePlayId)

static std::string MakeGuid() {
    std::random_device secret;
    std::string bytes;
    for (int i = 0; i < 8; ++i) bytes += std::to_string(secret()) + ' ';
    return Cipher::Md5(AsBytes(bytes));
}

std::string GuidForLogin(const std::string& kept) {
    static std::string first;
    if (!kept.empty())
        first.clear();
    else if (first.empty())
        first = MakeGuid();
    return kept.empty() ? first : kept;
}
