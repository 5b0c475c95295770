#include "devtools/inspector/KNetClient_Morvane.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "engine/core/Record.hpp"
#include "platform/KivPlatform.hpp"

KV_RECORD(InspectClass, void)
KV_MEMBERS(InspectClass, Property("ClientData", &InspectClass::ClientData, nullptr, KNetFun()),
           Property("HeroAvatar", &InspectClass::HeroAvatar, nullptr),
           Property("EnemyAvatar", &InspectClass::EnemyAvatar, nullptr),
           Property("DeviceData", &InspectClass::DeviceData, nullptr))
KV_RECORD(KNetClient_Morvane, KNetClient, InspectMe)

Ptr<PlayerClientData> InspectClass::ClientData() const { return PlayerManager::playerData; }
Ref<UnitAvatar> InspectClass::HeroAvatar() const {
    return Game::instance ? Game::instance->currentRuvududoAvatar : nullptr;
}
Ref<UnitAvatar> InspectClass::EnemyAvatar() const {
    return Game::instance ? Game::instance->opponentRuvududoAvatar : nullptr;
}
Ptr<DevicePersistentData> InspectClass::DeviceData() const { return PlayerManager::persistentDeviceData; }

void KNetClient_Morvane::AddToScene() {
    if (!RemoteIP().empty() && !Instance()) CreateGoWithMb<KNetClient_Morvane>("Inspector");
}

std::vector<std::string> KNetClient_Morvane::GetSecrets() {
    std::vector<std::string> secrets = KNetClient::GetSecrets();
    secrets.push_back(KivPlatform::Instance().GetGuid());
    if (const auto& player = PlayerManager::playerData)
        AddMultiple(secrets,
                    {player->authToken, player->clientWriteKeyEncoded, player->serverWriteKeyEncoded});
    return secrets;
}
