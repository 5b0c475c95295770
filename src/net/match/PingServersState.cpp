/*
 * Measures the round trip to each matchmaking server in turn and leaves the index of the fastest
 * in the connection. OnEnterState builds the result list and connects to the first server; the
 * Connect event sends the first ping, and each good answer sends the next until there are enough.
 * Answers, timeouts and failed connections only set `completed`, and the following Tick acts on it
 * by moving to the next server. After the last one FindBestServer stores its choice and ends the
 * state.
 */
#include "net/match/PingServersState.hpp"
#include "core/DebugLog.hpp"
#include "engine/device/Device.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MessageHandler.hpp"

constexpr float PING_RESPONSE_TIMEOUT_SECONDS = 0.5f;
constexpr int MAX_PING_ATTEMPTS = 3;

void PingServersState::OnEnterState() {
    auto& connection = *serverConnection;
    connection.networkReachability = Device::Reachability();
    DebugLog::Add("PingServerState::OnEnterState {0}", connection.networkReachability);
    connection.bestServerIndex = -1;
    connection.pingInProgress = true;
    connection.DefaultWriteKeys();
    connection.pingServerResults.clear();
    // The size is read before the element is added, so serverIndex equals the position in the
    // list: 0, 1, 2 and so on.
    for (const ServerSettings& server : connection.ServerList())
        connection.pingServerResults.push_back({.address = server.serverAddress,
                                                .port = server.serverPort,
                                                .serverIndex = int(connection.pingServerResults.size())});
    // A single server wins without a ping, so FindBestServer never runs for it and its time stays
    // at -1.
    if (connection.pingServerResults.size() == 1) {
        connection.bestServerIndex = 0;
        connection.connectionType = DetectConnectionType(Current().address);
        Current().lowestRoundTripTime = -1;
    }
    // With an empty list bestServerIndex stays -1. The return keeps the handler from being
    // registered for a state that is already being left.
    if (connection.pingServerResults.size() < 2) {
        connection.SetState(Ptr<NullServerState>::Make());
        return;
    }
    connection.Messages().RegisterMessage(this, &PingServersState::OnHandlePingResponse);
    ConnectToCurrent();
}

void PingServersState::OnLeaveState() {
    DebugLog::Add("PingServerState::OnLeaveState");
    serverConnection->pingInProgress = false;
    // The handler holds a plain pointer to this state. Left behind, it could be called after the
    // state is gone, and it would also keep a later registration of the same type out.
    serverConnection->Messages().UnRegisterMessage(fb::NetMessageType::NetMatchPingResponse);
}

void PingServersState::CancelPing() {
    DebugLog::Add("PingServerState::CancelPing");
    serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
    serverConnection->Disconnect();
}

void PingServersState::ForceDisconnect() { DebugLog::Add("PingServerState::ForceDisconnect"); }

// A Disconnect is only logged; a server that falls silent is given up through the timeouts in
// Tick.
void PingServersState::HandleEvent(const TransportEvent& event) {
    DebugLog::Add("PingServerState::HandleEvent {0}", event.type);
    if (event.type == eTransportEvent::Connect)
        SendPing();
    else if (event.type == eTransportEvent::Receive)
        serverConnection->HandleNetMesage(event.packet);
}

void PingServersState::SendPing() {
    DebugLog::Add("PingServerState::SendPing {0}", currentPingServerIndex);
    ++Current().sentPings;
    MessageBuilder message;
    // The string has to be written before the table that refers to it, because FlatBuffers can't
    // nest one inside a table under construction.
    const auto version = message.CreateString(MatchPacket::VERSION.data(), MatchPacket::VERSION.size());
    serverConnection->Send(message.Finish(
        fb::CreateNetMatchPingRequest(message, version, KVServerConnection::GetTimeStampInMS())));
}

void PingServersState::OnHandlePingResponse(const fb::NetMatchPingResponse& message) {
    auto& server = Current();
    DebugLog::Add("PingServerState::OnHandlePingResponse ID:{0} - {1}", currentPingServerIndex,
                  message.Success());
    server.pingTimeoutTimer = 0;
    if (!message.Success()) {
        server.completed = true;
        return;
    }
    // Both times must come from this device's clock, so the result is a round trip only if the
    // server returns the timestamp of the request unchanged.
    const double roundTrip = KVServerConnection::GetTimeStampInMS() - message.Timestamp();
    server.lowestRoundTripTime = std::min(server.lowestRoundTripTime, roundTrip);
    // Answers are counted here, pings in SendPing. Three answers complete the server; if one of
    // three pings is lost, pingCount stops at 2 and the timeout in Tick completes it instead.
    server.completed = ++server.pingCount >= MAX_PING_ATTEMPTS;
    if (!server.completed) SendPing();
    DebugLog::Add("PingServerState::OnHandlePingResponse ID:{0} - {1:N2}ms {2}", currentPingServerIndex,
                  server.lowestRoundTripTime, server.pingCount);
}

void PingServersState::Tick(float dt) {
    auto& server = Current();
    if (server.completed) {
        SwitchToNextPingServer();
        return;
    }
    // The timer also runs while the connection is being made. With no event at all, pings go out
    // after 0.5, 1 and 1.5 seconds, and the server is completed after 2.
    server.pingTimeoutTimer += dt;
    if (server.pingTimeoutTimer < PING_RESPONSE_TIMEOUT_SECONDS) return;
    DebugLog::Add("PingServerState::Tick - Timeout {0} - {1}", currentPingServerIndex, server.sentPings);
    server.pingTimeoutTimer = 0;
    if (server.sentPings < MAX_PING_ATTEMPTS)
        SendPing();
    else
        server.completed = true;
}

void PingServersState::OnFailedToConnect(const fb::NetMatchErrorResponse*) {
    DebugLog::Add("PingServerState::OnFailedToConnect - {0}", currentPingServerIndex);
    Current().completed = true;
}

void PingServersState::SwitchToNextPingServer() {
    DebugLog::Add("PingServerState::SwitchToNextPingServer {0}", currentPingServerIndex);
    // Past the last server the index equals the size of the list, so Current() must not be used
    // from here on.
    if (++currentPingServerIndex < serverConnection->pingServerResults.size()) {
        ConnectToCurrent();
        return;
    }
    serverConnection->Disconnect();
    FindBestServer();
}

void PingServersState::FindBestServer() {
    DebugLog::Add("PingServerState::FindBestServer");
    int best = -1;
    double lowest = DBL_MAX;
    for (const PingServerResults& server : serverConnection->pingServerResults) {
        // A server without a good answer still has DBL_MAX and is never chosen; if that holds for
        // all, the index is -1. Ties go to the earlier one: 40, 25, 25 gives index 1.
        if (server.lowestRoundTripTime >= lowest) continue;
        lowest = server.lowestRoundTripTime;
        best = server.serverIndex;
    }
    DebugLog::Add("PingServerState::FindBestServer Chose {0} - {1}", best, lowest);
    serverConnection->bestServerIndex = best;
    serverConnection->SetState(Ptr<NullServerState>::Make());
}

PingServerResults& PingServersState::Current() {
    return serverConnection->pingServerResults[currentPingServerIndex];
}

void PingServersState::ConnectToCurrent() {
    const PingServerResults& server = Current();
    serverConnection->ConnectToAddress(server.address, uint16_t(server.port));
}
