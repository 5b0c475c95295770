/*
 * Takes the connection from a reserved room into the match. Entering the state registers its
 * message handlers and connects; a new visit then goes from connection request through challenge
 * and acceptance to the join request, and a usable answer is handed to OnJoinedRoom. A reconnect
 * sends the rejoin request instead and ends at OnRejoinedRoom. The room's ids and address come
 * from the shared connection, so they have to be filled in before the state is entered.
 * connectionState guards the handshake against replies that come after the visit has ended.
 */
#include "net/match/JoinMultiServerState.hpp"
#include "account/PlayerManager.hpp"
#include "core/DebugLog.hpp"
#include "definitions/SettingType.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MessageHandler.hpp"

constexpr float CONNECTION_TIMEOUT_SECONDS = 15;

// Without these no battle can begin.
static bool IsUsable(const fb::NetMultiJoinRoomResponse& message) {
    const fb::GameData* game = message.GameData();
    if (!game || !game->RoomData() || !game->PlayerData()) return false;
    return std::ranges::all_of(*game->PlayerData(),
                               [](const fb::PlayerData* player) { return player->HeroCardInst(); });
}

JoinMultiServerState::JoinMultiServerState(bool reconnect)
    : ServerVisitState({CONNECTION_TIMEOUT_SECONDS,
                        "JoinMultiServerState::Tick - Failed to Connect - Timeout",
                        "JoinMultiServerState::Tick - Failed to Disconnect - Timeout",
                        "JoinMultiServerState::ForceDisconnect"}),
      reconnecting(reconnect) {
    DebugLog::Add("JoinMultiServerState::JoinMultiServerState {0}", reconnect);
}

void JoinMultiServerState::OnEnterState() {
    DebugLog::Add("JoinMultiServerState::OnEnterState");
    // An earlier visit may have left its session keys behind, while this one starts over with the
    // initial key.
    serverConnection->DefaultWriteKeys();
    auto& messages = serverConnection->Messages();
    messages.RegisterMessage(this, &JoinMultiServerState::OnHandleChallengeRequest);
    messages.RegisterMessage(this, &JoinMultiServerState::OnHandleNetMatchConnectionAccepted);
    messages.RegisterMessage(this, &JoinMultiServerState::OnJoinRoomResponse);
    messages.RegisterMessage(this, &JoinMultiServerState::OnRejoinRoomResponse);
    messages.RegisterMessage(this, &JoinMultiServerState::OnSummonTeamFighterResponse);
    // Set before connecting, because ConnectToAddress can fail before it returns:
    // OnFailedToConnect has then already put Disconnected here, which a later assignment would
    // overwrite.
    connectionState = eServerConnectionState::Connecting;
    // The choice between the IPv4 and IPv6 address rests on connectionType, which here still
    // describes the server visited before.
    serverConnection->ConnectToAddress(serverConnection->GetMultiServerAddress(),
                                       serverConnection->multiServerPort);
}

void JoinMultiServerState::OnLeaveState() {
    DebugLog::Add("JoinMultiServerState::OnLeaveState");
    connectionState = eServerConnectionState::Disconnected;
    using enum fb::NetMessageType;
    // Handlers are taken out by message type, not by owner. SetState leaves the old state before
    // it enters the new one; the other way round, this would remove handlers the next state has
    // just registered for the same types.
    for (const auto type : {NetMatchChallengeRequest, NetMatchConnectionAccepted, NetMultiJoinRoomResponse,
                            NetMultiRejoinRoomResponse, SummonTeamFighterResponse})
        serverConnection->Messages().UnRegisterMessage(type);
}

bool JoinMultiServerState::HasLeft() const {
    return connectionState == eServerConnectionState::Disconnected ||
           connectionState == eServerConnectionState::Disconnecting;
}

void JoinMultiServerState::SendConnectionRequest() {
    DebugLog::Add("JoinMultiServerState::SendConnectionRequest {0}", reconnecting);
    connectionState = eServerConnectionState::ConnectionRequest;
    // The flag is used up here, so only the first request of this object can be a rejoin; a second
    // call would send an ordinary connection request.
    if (std::exchange(reconnecting, false))
        SendRejoinMessage();
    else
        serverConnection->SendConnectionRequest();
}

void JoinMultiServerState::SendRejoinMessage() {
    DebugLog::Add("JoinMultiServerState::SendRejoinMessage");
    MessageBuilder message;
    serverConnection->Send(message.Finish(fb::CreateNetMultiRejoinRoomRequest(
        message, serverConnection->matchingId, serverConnection->roomId, serverConnection->handoffId)));
}

void JoinMultiServerState::OnHandleChallengeRequest(const fb::NetMatchChallengeRequest&) {
    DebugLog::Add("JoinMultiServerState::OnHandleChallengeRequest {0}", connectionState);
    if (HasLeft()) return;
    connectionState = eServerConnectionState::ChallengeResponse;
    MessageBuilder message;
    // An empty message: the room knows the player.
    serverConnection->Send(message.Finish(fb::CreateNetMatchChallengeResponse(message)));
}

void JoinMultiServerState::OnHandleNetMatchConnectionAccepted(
    const fb::NetMatchConnectionAccepted& accepted) {
    DebugLog::Add("JoinMultiServerState::OnHandleNetMatchConnectionAccepted {0}", connectionState);
    if (HasLeft()) return;
    MessageBuilder message;
    // Send seals at once with the current key, so the join request still goes out under the
    // initial key, and the session keys serve for what follows. Switching first would change the
    // key of this very message.
    serverConnection->Send(message.Finish(fb::CreateNetMultiJoinRoomRequest(
        message, serverConnection->matchingId, serverConnection->roomId, serverConnection->handoffId,
        PlayerManager::GetSettingRealValue(int(eSettingType::UnitPickRadiusModifier)),
        PlayerManager::GetSettingIndexOrDefault(int(eSettingType::AutoRetaliate)) == 1)));
    serverConnection->UseSessionKeys();
    serverConnection->connectedToServerName = accepted.ServerName() ? accepted.ServerName()->str() : "";
    connectionState = eServerConnectionState::Connected;
    serverConnection->RaiseEvent(eServerConnectionEvent::Connect, *this);
}

void JoinMultiServerState::OnJoinRoomResponse(const fb::NetMultiJoinRoomResponse& message) {
    DebugLog::Add("JoinMultiServerState::OnJoinRoomResponse {0}", connectionState);
    // The visit may have ended while the join request was under way; the answer then only leads to
    // the leave event and a disconnect.
    if (HasLeft()) {
        serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
        serverConnection->Disconnect();
    } else if (!IsUsable(message)) {
        OnFailedToConnect(nullptr);
    } else if (OnJoinedRoom) {
        // The message's tables are valid only while it is handled, so what the listener may keep
        // has to be made now.
        OnJoinedRoom(Keep(message, serverConnection->CurrentMessage()));
    }
}

void JoinMultiServerState::OnRejoinRoomResponse(const fb::NetMultiRejoinRoomResponse&) {
    DebugLog::Add("JoinMultiServerState::OnRejoinRoomResponse");
    connectionState = eServerConnectionState::Connected;
    serverConnection->RaiseEvent(eServerConnectionEvent::Connect, *this);
    if (OnRejoinedRoom) OnRejoinedRoom();
}

void JoinMultiServerState::OnSummonTeamFighterResponse(const fb::SummonTeamFighterResponse& message) {
    if (OnSummonTeamFighter) OnSummonTeamFighter(message);
}

void JoinMultiServerState::OnNetPacket(ByteView packet) {
    if (OnReceiveNetPacket) OnReceiveNetPacket(packet);
}

void JoinMultiServerState::OnLeaveJoin() {
    DebugLog::Add("JoinMultiServerState::OnLeaveJoin");
    serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
    serverConnection->Disconnect();
}

void JoinMultiServerState::Disconnected() {
    DebugLog::Add("JoinMultiServerState::Disconnected");
    // Noted first, since the connection may raise events and replace this state before its call
    // returns.
    connectionState = eServerConnectionState::Disconnected;
    serverConnection->Disconnected();
}

void JoinMultiServerState::OnFailedToConnect(const fb::NetMatchErrorResponse*) {
    DebugLog::Add("JoinMultiServerState::OnFailedToConnect {0}", connectionState);
    connectionState = eServerConnectionState::Disconnected;
    serverConnection->Disconnect();
    // Raised last: a listener may start another visit right away, and a Disconnect after that
    // would hit the new transport.
    serverConnection->RaiseEvent(eServerConnectionEvent::FailedToConnect, *this);
}
