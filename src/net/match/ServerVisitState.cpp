/*
 * Carries a visit to a server through its phases and ends it when one takes too long. HandleEvent
 * reacts to the transport while Tick counts the time, and both work on connectionState. Derived
 * classes supply the request and the clean-up through SendConnectionRequest and Disconnected.
 */
#include "net/match/ServerVisitState.hpp"
#include "core/DebugLog.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Device.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchTransport.hpp"

KV_ENUM(eServerConnectionState, Unknown, Disconnected, Connecting, ConnectionRequest, ChallengeResponse,
        Connected, Disconnecting)

constexpr float DISCONNECTION_TIMEOUT_SECONDS = 3;

void ServerVisitState::Tick(float dt) {
    switch (connectionState) {
    case eServerConnectionState::Connecting:
    case eServerConnectionState::ConnectionRequest:
    case eServerConnectionState::ChallengeResponse:
        // The three phases share one timer: with a limit of 10 seconds, 4 spent in Connecting
        // leave 6 for the other two.
        connectTimer += dt;
        if (connectTimer < kind.connectTimeout) return;
        serverConnection->LogHostAndPeer();
        DebugLog::Add(kind.connectTimeoutLine, Device::Reachability(), serverConnection->networkReachability);
        serverConnection->RaiseEvent(eServerConnectionEvent::ConnectTimeout, *this);
        Disconnected();
        return;
    case eServerConnectionState::Disconnecting:
        disconnectTimer += dt;
        if (disconnectTimer < DISCONNECTION_TIMEOUT_SECONDS) return;
        DebugLog::Add(kind.disconnectTimeoutLine);
        Disconnected();
        serverConnection->RaiseEvent(eServerConnectionEvent::Disconnect, *this);
        return;
    default: return;
    }
}

void ServerVisitState::HandleEvent(const TransportEvent& event) {
    // Disconnected() belongs to the derived class and may change connectionState, but the test
    // after it needs the earlier value.
    const auto before = connectionState;
    if (before == eServerConnectionState::Disconnected) return;
    // Even a Disconnect is ignored in this phase, which then ends through the timeout in Tick.
    if (before == eServerConnectionState::Connecting) {
        if (event.type == eTransportEvent::Connect) SendConnectionRequest();
        return;
    }
    if (event.type == eTransportEvent::Disconnect) {
        Disconnected();
        if (before == eServerConnectionState::Disconnecting)
            serverConnection->RaiseEvent(eServerConnectionEvent::Disconnect, *this);
    } else if (event.type == eTransportEvent::Receive && before != eServerConnectionState::Disconnecting) {
        serverConnection->HandleNetMesage(event.packet);
    }
}

void ServerVisitState::ForceDisconnect() {
    DebugLog::Add(kind.forcedLine);
    // This only starts the end: a Disconnect event or the timer in Tick completes it.
    connectionState = eServerConnectionState::Disconnecting;
}
