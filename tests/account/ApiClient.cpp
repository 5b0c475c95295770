/*
 * Logs in through the platform and lets client and server take turns until one of the two
 * callbacks has set the local state.
 */
#include "tests/account/ApiClient.hpp"
#include "account/records/LoginRecords.hpp"

bool ApiClient::LogIn() {
    KivPlatform& platform = KivPlatform::Instance();
    platform.InitPlatform();
    enum class eLogin { Running, Succeeded, Failed } login = eLogin::Running;
    platform.ServerLogin(
        [&](const Ptr<PlayerClientData>& player, const NewAccountData& account) {
            if (account.isNew) platform.CreateNewSaveFile(account.guid, account.isLinked);
            KivApiServer::SetPlayerIdAndToken(player->id, player->authToken);
            PlayerManager::Initialize(player);
            login = eLogin::Succeeded;
        },
        [&] { login = eLogin::Failed; });
    // A timeout leaves the state at Running, which the comparison below counts as a failed login.
    Until([&] { return login != eLogin::Running; });
    return login == eLogin::Succeeded;
}
