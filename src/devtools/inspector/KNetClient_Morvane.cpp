/*
 * Fits the console client to this game. InspectClass gives the console named properties that read
 * and change live state of the player, the team screen and the match, and the derived client adds
 * this player's keys to the texts that SendString blots out. AddToScene brings the client into the
 * scene, where the base class does the rest.
 */
#include "devtools/inspector/KNetClient_Morvane.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/ScrollView.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/team/InnerScreenTeam.hpp"

// A property with nullptr in place of a setter can only be read. The last three lack the KNetFun
// mark, without which the console is not shown them.
KV_RECORD(InspectClass, void)
KV_MEMBERS(InspectClass, Property("ClientData", &InspectClass::ClientData, nullptr, KNetFun()),
           Property("UITeamDragDT", &InspectClass::UITeamDragDT, &InspectClass::SetUITeamDragDT, KNetFun()),
           Property("UITeamCurveMax", &InspectClass::UITeamCurveMax, &InspectClass::SetUITeamCurveMax,
                    KNetFun()),
           Property("HeroAvatar", &InspectClass::HeroAvatar, nullptr),
           Property("EnemyAvatar", &InspectClass::EnemyAvatar, nullptr),
           Property("DeviceData", &InspectClass::DeviceData, nullptr))
KV_RECORD(KNetClient_Morvane, KNetClient, InspectMe)

Ptr<PlayerClientData> InspectClass::ClientData() const { return PlayerManager::playerData; }
// This value is static, so it can be read and changed while no team screen exists.
Vec2 InspectClass::UITeamDragDT() const { return InnerScreenTeam::PRESS_HOLD_DT; }
void InspectClass::SetUITeamDragDT(Vec2 value) { InnerScreenTeam::PRESS_HOLD_DT = value; }
float InspectClass::UITeamCurveMax() const {
    // The curve belongs to the scroll view of the open screen. Without a screen it reads as 0, and
    // setting it does nothing.
    return InnerScreenTeam::instance ? InnerScreenTeam::instance->CardsSV->momentumCurveMax : 0;
}
void InspectClass::SetUITeamCurveMax(float value) {
    if (InnerScreenTeam::instance) InnerScreenTeam::instance->CardsSV->momentumCurveMax = value;
}
Ref<UnitAvatar> InspectClass::HeroAvatar() const {
    // Null while there is no game instance.
    return Game::instance ? Game::instance->currentRuvududoAvatar : nullptr;
}
Ref<UnitAvatar> InspectClass::EnemyAvatar() const {
    return Game::instance ? Game::instance->opponentRuvududoAvatar : nullptr;
}
Ptr<DevicePersistentData> InspectClass::DeviceData() const { return PlayerManager::persistentDeviceData; }

void KNetClient_Morvane::AddToScene() {
    // Makes a client only when a console is set and no scene has one yet, so calling it again adds
    // no second.
    if (!RemoteIP().empty() && !Instance()) CreateGoWithMb<KNetClient_Morvane>("Inspector");
}

std::vector<std::string> KNetClient_Morvane::GetSecrets() {
    // Begins with the base list, which would otherwise no longer be blotted out. It is put
    // together anew for each text, so a change of player takes effect at once; before player data
    // exist, only the device's id is added.
    std::vector<std::string> secrets = KNetClient::GetSecrets();
    secrets.push_back(KivPlatform::Instance().GetGuid());
    if (const auto& player = PlayerManager::playerData)
        AddMultiple(secrets,
                    {player->authToken, player->clientWriteKeyEncoded, player->serverWriteKeyEncoded});
    return secrets;
}
