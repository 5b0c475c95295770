/*
 * Implements the state between two uses of the connection: entering it forgets the reserved room,
 * a player who gives up gets LeftMatchMaking at once, and events and failures are merely logged.
 */
#include "net/match/ConnectionState.hpp"
#include "core/DebugLog.hpp"
#include "net/match/KVServerConnection.hpp"

void NullServerState::OnEnterState() {
    DebugLog::Add("NullServerState::OnEnterState");
    serverConnection->hasReservedRoom = false;
}

void NullServerState::OnLeaveState() { DebugLog::Add("NullServerState::OnLeaveState"); }
void NullServerState::ForceDisconnect() { DebugLog::Add("NullServerState::ForceDisconnect"); }
void NullServerState::GiveUp() {
    serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
}
void NullServerState::HandleEvent(const TransportEvent&) { DebugLog::Add("NullServerState::HandleEvent"); }

void NullServerState::OnFailedToConnect(const fb::NetMatchErrorResponse*) {
    DebugLog::Add("NullServerState::OnFailedToConnect");
}

void NullServerState::Tick(float) {
    // A peer still in use keeps its host; without a transport the cleanup does nothing.
    if (!serverConnection->HasPeer()) serverConnection->CleanupClientHost();
}
