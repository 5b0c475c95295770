#include "app/Morvane.hpp"
#include "net/match/ConnectionState.hpp"
#include "net/match/KVServerConnection.hpp"

void NullServerState::OnEnterState() {
    Morvane::AddDebugLog("NullServerState::OnEnterState");
    serverConnection->hasReservedRoom = false;
}

void NullServerState::OnLeaveState() { Morvane::AddDebugLog("NullServerState::OnLeaveState"); }
void NullServerState::ForceDisconnect() { Morvane::AddDebugLog("NullServerState::ForceDisconnect"); }
void NullServerState::HandleEvent(const TransportEvent&) { Morvane::AddDebugLog("NullServerState::HandleEvent"); }

void NullServerState::OnFailedToConnect(const fb::NetMatchErrorResponse*) {
    Morvane::AddDebugLog("NullServerState::OnFailedToConnect");
}

void NullServerState::Tick(float) {
    if (!serverConnection->HasPeer()) serverConnection->CleanupClientHost();
}
