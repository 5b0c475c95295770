/*
 * Takes the player from the hub into a battle and back again. ConnectToServer attaches the two
 * connection handlers, pings the servers if no usable result is there, and starts the routine that
 * waits for saved teams and pings before it asks for a match. An answer then becomes a Game in
 * OnJoinedRoom, LoadGame swaps the hub for the battle screen, and CleanupGame undoes this. The
 * methods share one serverConnection, which has to be created before the others use it, and the
 * application state, which also tells the popup chain whether the player is still in the hub.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/Morvane.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/Formatted.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "hub/ScreenMain.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "ui/KivUI.hpp"

constexpr float CHECK_FOR_BEST_SERVER_TIMEOUT = 10;   // seconds, while no matchmaking server has answered

void Morvane::CreateServerConnection() {
    if (!serverConnection) {
        AddDebugLog("Morvane::CreateServerConnection it was NULL");
        serverConnection = std::make_unique<KVServerConnection>();
    }
    HookupConnectionListeners();
}

// Asks about one handler and answers for both, because the two are added and removed together.
// This makes it harmless to call before each step that needs the events: a second call adds
// nothing.
void Morvane::HookupConnectionListeners() {
    const bool isHookedUp = serverConnection->OnServerEvent.HasHandler(this, &Morvane::OnKVServerEvent);
    AddDebugLog("Morvane::HookupConnectionListeners {0} - {1}", bool(serverConnection), !isHookedUp);
    if (isHookedUp) return;
    serverConnection->OnServerEvent.Add(this, &Morvane::OnKVServerEvent);
    serverConnection->OnStateChange.Add(this, &Morvane::OnStateChange);
}

// The connection object stays, and its ping results with it; the next search attaches the handlers
// again.
void Morvane::CleanupServerConnection() {
    AddDebugLog("Morvane::CleanupServerConnection {0}", bool(serverConnection));
    serverConnection->OnServerEvent.Remove(this, &Morvane::OnKVServerEvent);
    serverConnection->OnStateChange.Remove(this, &Morvane::OnStateChange);
}

void Morvane::OnKVServerEvent(eServerConnectionEvent event, ConnectionState& from) {
    // Cleared before the event is handled, so that a true value afterwards means
    // ReconnectToMultiServer ran in the meantime. The handlers and the state must then survive,
    // where any event but Connect would otherwise end the search.
    isRejoining = false;
    OnServerEvent(event, from);
    if (event == eServerConnectionEvent::Connect || isRejoining) return;
    RoutineHost::StopCR(searchCR);   // a player who gave up during the pings is not taken into a match
    CleanupServerConnection();
    state = ApplicationState::MainScreen;
}

void Morvane::CheckBestServer(float dt) {
    if (serverConnection->bestServerIndex != -1 || serverConnection->pingInProgress) return;
    // Time counts only while there is neither a best server nor a ping under way. From zero, calls
    // with a dt of 0.5 start a new ping at the twentieth.
    checkBestServerTimer += dt;
    if (checkBestServerTimer < CHECK_FOR_BEST_SERVER_TIMEOUT) return;
    checkBestServerTimer = 0;
    FindBestLobbyServer();
}

void Morvane::FindBestLobbyServer() {
    HookupConnectionListeners();
    AddDebugLog("Morvane::FindBestLobbyServer");
    serverConnection->FindBestServerFromPing(matchMakingServers);
}

void Morvane::ConnectToServer() {
    ResetLog();
    AddDebugLog("Morvane::ConnectoServer - Internet Reachability {0}", Device::Reachability());
    HookupConnectionListeners();
    const bool hasPinged = !serverConnection->pingServerResults.empty();
    if (!hasPinged || (serverConnection->bestServerIndex == -1 && !serverConnection->pingInProgress))
        FindBestLobbyServer();
    // Kept so that OnKVServerEvent can stop the search while it still waits.
    searchCR = StartRoutine(WaitUntilPingCompletedCR());
}

Routine Morvane::WaitUntilPingCompletedCR() {
    co_yield KeepWaiting{&PlayerDataMediator::IsSavingTeams};   // the match is fought with the server's deck
    const KeepWaiting pinging{[] { return serverConnection->pingInProgress; }};
    co_yield pinging;
    // Ping results say little about another network, so a change of reachability means measuring
    // again before a server is chosen.
    if (serverConnection->networkReachability != Device::Reachability()) {
        AddDebugLog("Morvane::WaitUntilPingCompletedCR - Internet Reachability Changed is {0} was {1}",
                    Device::Reachability(), serverConnection->networkReachability);
        serverConnection->FindBestServerFromPing(matchMakingServers);
        co_yield pinging;
    }
    HookupConnectionListeners();
    // Set after the waits, so the state keeps its earlier value while teams are saved and servers
    // pinged.
    state = ApplicationState::SearchingForMatch;
    if (serverConnection->challengeData)
        serverConnection->StartDirectChallenge();
    else
        serverConnection->ConnectToBestServer(matchMakingServers, "");
}

void Morvane::LeaveMatchMaking() { serverConnection->State().GiveUp(); }

void Morvane::MakeManagementCameraMainCamera() {
    if (!ScreenMain::managementCamFocus) return;
    ScreenMain::managementCamSettings.Apply(*instance->mainCamera);
    ScreenMain::managementCamFocus->Enable(true);
}

void Morvane::MakeBattleCameraMainCamera() {
    if (ScreenMain::managementCamFocus) ScreenMain::managementCamFocus->Enable(false);
    // Takes the UI layers out of the battle camera's view: a mask of 0111 with the UI at 0100
    // becomes 0011. The change stays in the settings, and repeating it does no harm.
    mainCamSettings.cullingMask &= ~KivUI::mask;
    if (KivUI::cameraWorld) mainCamSettings.Apply(*KivUI::cameraWorld);
}

void Morvane::OnJoinedRoom(const fb::NetMultiJoinRoomResponse& answer) {
    // The game gets a plain pointer; serverConnection remains the owner.
    Game::Create(serverConnection.get(), answer);
    if (Game::instance->roomData.gameMode == eGameMode::Regular) PlayerDataMediator::ExpectResults();
}

void Morvane::LoadGame() {
    // Leaving MainScreen also ends the wait in UntilPlayerIsBack, after which the popup chain
    // stops instead of showing its next step over the battle.
    state = ApplicationState::InBattle;
    ScreenMain::instance->ShowManagementArenaAndUnits(false);
    Game::instance->Load();
    KivUI::Show<ScreenGame>(ScreenGameContent{Game::instance}, {.clearStack = true});
}

void Morvane::SendClientLoaded() {
    if (Game* game = Game::Running()) game->SendClientLoaded();
}

void Morvane::ReconnectToMultiServer() {
    isRejoining = true;
    HookupConnectionListeners();
    serverConnection->SetState(Ptr<JoinMultiServerState>::Make(true));
    Game::instance->SetConnection(serverConnection.get());
}

void Morvane::CleanupGame() {
    if (Game::instance) Game::instance->Cleanup();
    serverConnection->battle.reset();   // also of a battle that was never loaded
    if (serverConnection->IsConnected()) serverConnection->Disconnect();
    if (ScreenMain::instance) ScreenMain::instance->ShowManagementArenaAndUnits(true);
}

void Morvane::SetScreenFreeze() {
    screenFreezeTexture = Screen::CaptureTexture();
    if (BattleOverlay::instance) BattleOverlay::instance->ShowFreezeTexture(screenFreezeTexture);
    KivAudio::TransitionToLowPass();
    if (localSettings && localSettings->soundEnabled) KivAudio::SetSFXVolume(0);
}
