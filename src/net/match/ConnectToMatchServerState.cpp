/*
 * Carries the player through a visit to the matchmaking server, from the handshake to a reserved
 * room or back out. The server's messages drive it: a challenge request is answered with the
 * player's token, an accepted connection with the match request, and a reserved room ends the
 * visit. Disconnected then decides by hasReservedRoom whether the game server comes next or
 * nothing. Leaving early needs the server's consent once connected, and Tick ends the wait if no
 * answer comes. Subclasses change the address and the request through ServerToVisit and
 * MatchRequest.
 */
#include "net/match/ConnectToMatchServerState.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "core/DebugLog.hpp"
#include "hub/App.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MessageHandler.hpp"

constexpr float CONNECTION_TIMEOUT_SECONDS = 30;
constexpr float LEAVE_MATCHMAKING_TIMEOUT_SECONDS = 3;

// What a saved deck holds, as the game servers want it.
static flatbuffers::Offset<fb::CardInst> CardOfPlayer(MessageBuilder& message, int cardDefId) {
    // A card that the player does not have goes out as -1 in all three fields, so it keeps its
    // place in the deck.
    const auto card = PlayerManager::cards.GetInst(cardDefId);
    return card ? fb::CreateCardInst(message, card->cardDefId, card->level, card->progress)
                : fb::CreateCardInst(message, -1, -1, -1);
}

static ByteView PracticeRequest(MessageBuilder& message, const std::string& roomName, int deckIndex) {
    // FlatBuffers cannot nest: the string, the cards and their vector must be complete before the
    // request that refers to them is built.
    const auto room = message.CreateString(roomName);
    // An index for which no deck is found ends like -1: the request then carries no cards.
    const auto deck = deckIndex == -1 ? nullptr : PlayerManager::teams.GetInst(deckIndex);
    if (!deck)
        return message.Finish(fb::CreateNetMatchPracticeRequest(message, room, -1));   // the server picks one
    std::vector<flatbuffers::Offset<fb::CardInst>> equipped;
    for (const int id : deck->equippedCardsDefIds) equipped.push_back(CardOfPlayer(message, id));
    const auto hero = CardOfPlayer(message, deck->ruvududoCardDefId);
    const auto engine = CardOfPlayer(message, deck->engineCardDefId);
    return message.Finish(fb::CreateNetMatchPracticeRequest(message, room, deckIndex, hero, engine,
                                                            message.CreateVector(equipped)));
}

ConnectToMatchServerState::ConnectToMatchServerState()
    : ServerVisitState(
          {CONNECTION_TIMEOUT_SECONDS,
           "ConnectToMatchServerState::Failed To Connect - Timeout - Reachability is {0} was {1}",
           "ConnectToMatchServerState::Failed to Disconnect - Timeout",
           "ConnectToMatchServerState::ForceDisconnect"}) {}

void ConnectToMatchServerState::HandleEvent(const TransportEvent& event) {
    DebugLog::Add("ConnectToMatchServerState::HandleEvent {0} - {1}", connectionState, event.type);
    // Only a note in the log: the base class gets the event either way.
    if (connectionState == eServerConnectionState::Disconnecting && event.type == eTransportEvent::Receive)
        DebugLog::Add("ConnectToMatchServerState: Received packet while disconnecting");
    ServerVisitState::HandleEvent(event);
}

void ConnectToMatchServerState::OnEnterState() {
    DebugLog::Add("ConnectToMatchServerState::OnEnterState");
    // Disconnected reads this flag. Left over from an earlier visit, it would lead a failed
    // connection on to an old room.
    serverConnection->hasReservedRoom = false;
    // The handshake is written with the default keys, until OnHandleChallengeRequest changes to
    // those of the session.
    serverConnection->DefaultWriteKeys();
    auto& messages = serverConnection->Messages();
    // Each type registered here has to be in the list in OnLeaveState, too, or its handler would
    // outlive the state.
    messages.RegisterMessage(this, &ConnectToMatchServerState::OnHandleChallengeRequest);
    messages.RegisterMessage(this, &ConnectToMatchServerState::OnHandleNetMatchConnectionAccepted);
    messages.RegisterMessage(this, &ConnectToMatchServerState::OnHandleJoinReservedRoomRequest);
    messages.RegisterMessage(this, &ConnectToMatchServerState::OnLeaveMatchMakingResponse);
    messages.RegisterMessage(this, &ConnectToMatchServerState::OnNumSearchingUpdate);
    const int best = serverConnection->bestServerIndex;
    // The index is -1 while no server is chosen. The test comes before ServerToVisit, which uses
    // the index unchecked, and holds for subclasses that take their address from elsewhere as
    // well.
    if (best < 0 || best >= int(serverConnection->ServerList().size())) {
        Disconnected();
        return;
    }
    connectionState = eServerConnectionState::Connecting;
    const ServerSettings server = ServerToVisit();
    serverConnection->ConnectToAddress(server.serverAddress, server.serverPort);
}

void ConnectToMatchServerState::OnLeaveState() {
    DebugLog::Add("ConnectToMatchServerState::OnLeaveState");
    // Tick acts on these flags, so they must not reach into a later visit.
    requestedDisconnect = leftMatchMaking = false;
    connectionState = eServerConnectionState::Disconnected;
    using enum fb::NetMessageType;
    for (const auto type :
         {NetMatchChallengeRequest, NetMatchConnectionAccepted, NetMatchJoinReservedRoomRequest,
          NetMatchLeaveMatchMakingResponse, NetMatchNumSearchingUpdate})
        serverConnection->Messages().UnRegisterMessage(type);
}

ServerSettings ConnectToMatchServerState::ServerToVisit() const {
    return serverConnection->ServerList()[size_t(serverConnection->bestServerIndex)];
}

// The connection state moves from Connecting to ConnectionRequest here, then to ChallengeResponse
// and Connected as the server's messages arrive.
void ConnectToMatchServerState::SendConnectionRequest() {
    DebugLog::Add("ConnectToMatchServerState::SendConnectionRequest");
    connectionState = eServerConnectionState::ConnectionRequest;
    serverConnection->SendConnectionRequest();
}

void ConnectToMatchServerState::OnHandleChallengeRequest(const fb::NetMatchChallengeRequest&) {
    DebugLog::Add("ConnectToMatchServerState::OnHandleChallengeRequest");
    connectionState = eServerConnectionState::ChallengeResponse;
    MessageBuilder message;
    const auto token = message.CreateString(KivApiServer::AuthToken());
    // Has to go out before the keys change: it tells the server who the player is, so it still
    // travels with the default ones.
    serverConnection->Send(
        message.Finish(fb::CreateNetMatchChallengeResponse(message, KivApiServer::PlayerId(), token)));
    // Both sides know the player now.
    serverConnection->UseSessionKeys();
}

void ConnectToMatchServerState::OnHandleNetMatchConnectionAccepted(
    const fb::NetMatchConnectionAccepted& accepted) {
    // FlatBuffers gives a null pointer for a string that was not sent.
    serverConnection->connectedToServerName = accepted.ServerName() ? accepted.ServerName()->str() : "";
    MessageBuilder message;
    // The builder belongs to the caller because the view that MatchRequest returns points into its
    // memory.
    serverConnection->Send(MatchRequest(message));
    // Set before the event, so that a listener which leaves at once takes the way through the
    // server in SendLeaveMatchMaking.
    connectionState = eServerConnectionState::Connected;
    serverConnection->RaiseEvent(eServerConnectionEvent::Connect, *this);
}

ByteView ConnectToMatchServerState::MatchRequest(MessageBuilder& message) const {
    DebugLog::Add("ConnectToMatchServerState::OnHandleNetMatchConnetionAccepted");
    const std::string& room = serverConnection->roomName;
    // Practice comes first, but takes the room name along.
    if (App::nextMatchIsPracticeMatch) return PracticeRequest(message, room, App::nextMatchDeckIndex);
    return message.Finish(fb::CreateNetMatchMatchMakingCriteria(message, message.CreateString(room)));
}

void ConnectToMatchServerState::OnNumSearchingUpdate(const fb::NetMatchNumSearchingUpdate& message) {
    // The callback is optional; without a listener the number is dropped.
    if (OnNumSearchingUpdated) OnNumSearchingUpdated(message);
}

void ConnectToMatchServerState::OnHandleJoinReservedRoomRequest(
    const fb::NetMatchJoinReservedRoomRequest& room) {
    DebugLog::Add("ConnectToMatchServerState::OnHandleJoinReservedRoomRequest");
    // The practice choice is used up now. Left standing, it would turn the next ordinary search
    // into a practice match.
    App::nextMatchDeckIndex = -1;
    App::nextMatchIsPracticeMatch = false;
    MessageBuilder message;
    // Sent while the connection still stands, as the visit is ended below.
    serverConnection->Send(message.Finish(fb::NetMessageType::NetMatchJoinReservedRoomResponse));

    const auto text = [](const flatbuffers::String* string) {
        return string ? string->str() : std::string();
    };
    auto& connection = *serverConnection;
    // Must be set before Disconnect, because Disconnected takes it as the sign to go on to the
    // game server. The addresses and ids have to be in place by then, too.
    connection.hasReservedRoom = true;
    connection.matchingId = room.MatchingId();
    connection.roomId = room.RoomId();
    connection.handoffId = room.HandoffId();
    connection.multiServerAddress = text(room.ServerAddres());
    connection.multiServerIP6Address = text(room.Ip6ServerAddress());
    connection.multiServerPort = room.ServerPort();
    // With both flags down, Tick stops counting towards LeaveNow, which would give the room away.
    leftMatchMaking = requestedDisconnect = false;   // too late: the opponent is on the way, too
    connection.Disconnect();                         // once that is done, the game server's turn comes
}

void ConnectToMatchServerState::Disconnected() {
    const bool hasRoom = serverConnection->hasReservedRoom;
    DebugLog::Add("ConnectToMatchServerState::Disconnected {0} - {1}", connectionState, hasRoom);
    connectionState = eServerConnectionState::Disconnected;
    if (!hasRoom) {
        // Raised only without a room: with one, the visit goes on at the game server and listeners
        // hear of no break. The event comes before the change of state, so they still meet this
        // one.
        serverConnection->RaiseEvent(eServerConnectionEvent::Disconnect, *this);
        serverConnection->SetState(Ptr<NullServerState>::Make());
    } else {
        serverConnection->SetState(Ptr<JoinMultiServerState>::Make(false));
    }
}

void ConnectToMatchServerState::SendLeaveMatchMaking() {
    DebugLog::Add("ConnectToMatchServerState::SendLEaveMatchMaking STATE: {0}", connectionState);
    if (serverConnection->hasReservedRoom) return;   // the opponent is on the way there
    // Tells Tick that the player wants to go, even where no request is sent.
    leftMatchMaking = true;
    // Before the connection is accepted no match request has been sent, so there is nothing to
    // take back: the leave is reported at once.
    if (connectionState != eServerConnectionState::Connected) {
        serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
        serverConnection->Disconnect();
        return;
    }
    MessageBuilder message;
    // From here on the server may already have found an opponent, so the event waits for its
    // answer or for the timeout.
    serverConnection->Send(message.Finish(fb::NetMessageType::NetMatchLeaveMatchMakingRequest));
    requestedDisconnect = true;
    // Each request gets its full three seconds.
    requestToDisconnectTimer = 0;
}

void ConnectToMatchServerState::OnLeaveMatchMakingResponse(
    const fb::NetMatchLeaveMatchMakingResponse& message) {
    DebugLog::Add("ConnectToMatchServerState::OnLeaveMatchMakingResponse {0}", message.Success());
    if (!message.Success()) {
        // The other flag stays up, so the three seconds in Tick run on.
        // OnHandleJoinReservedRoomRequest clears it when the room arrives; if none does, LeaveNow
        // ends the visit.
        leftMatchMaking = false;   // too late: a room is on its way
        return;
    }
    serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
    serverConnection->Disconnect();
}

// Sends the wish only; the connection state and the flags for leaving stay as they are.
void ConnectToMatchServerState::StartAiMatch() {
    DebugLog::Add("ConnectToMatchServerState::StartAiMatch");
    MessageBuilder message;
    serverConnection->Send(message.Finish(fb::NetMessageType::NetMatchStartAiMatchRequest));
}

void ConnectToMatchServerState::Tick(float dt) {
    ServerVisitState::Tick(dt);
    // The base class may have replaced the state in its own Tick; the timers below must then not
    // touch the connection of its successor.
    if (&serverConnection->State() != this) return;
    // After a request both flags are up, and this timer alone counts. The other branch serves a
    // leave before the connection was accepted, where only the disconnect is awaited.
    if (requestedDisconnect) {
        requestToDisconnectTimer += dt;
        // With ticks of half a second the sixth one reaches 3 and ends the visit.
        if (requestToDisconnectTimer >= LEAVE_MATCHMAKING_TIMEOUT_SECONDS) LeaveNow();
    } else if (leftMatchMaking) {
        leaveMatchMakingTimer += dt;
        if (leaveMatchMakingTimer >= LEAVE_MATCHMAKING_TIMEOUT_SECONDS) LeaveNow();
    }
}

// Goes to the null state directly instead of waiting for Disconnected, since the other side has
// not answered in time.
void ConnectToMatchServerState::LeaveNow() {
    DebugLog::Add(requestedDisconnect ? "ConnectToMatchServerState::Request To Disconnect - Timeout"
                                      : "ConnectToMatchServerState::Leave Matchmaking - Timeout");
    serverConnection->RaiseEvent(eServerConnectionEvent::LeftMatchMaking, *this);
    serverConnection->Disconnect();
    serverConnection->SetState(Ptr<NullServerState>::Make());
}

void ConnectToMatchServerState::OnFailedToConnect(const fb::NetMatchErrorResponse* message) {
    serverConnection->LogHostAndPeer();
    // Logged before the state is overwritten, so the log shows how far the handshake had come.
    DebugLog::Add("ConnectToMatchServerState::OnFailedToConnect {0}", connectionState);
    connectionState = eServerConnectionState::Disconnected;
    // A null message counts as an ordinary failure. Another server would not cure a wrong version,
    // so this case ends the visit, while the others look for a server again.
    if (message && message->Code() == fb::NMatchError::VersionMismatch) {
        DebugLog::Add("ConnectToMatchServerState::OnFailedToConnect - Version Mismatch");
        serverConnection->Disconnect();
        serverConnection->RaiseEvent(eServerConnectionEvent::VersionMismatch, *this);
        serverConnection->SetState(Ptr<NullServerState>::Make());
        return;
    }
    serverConnection->RaiseEvent(eServerConnectionEvent::FailedToConnect, *this);
    // A copy goes in, so the search does not depend on the connection's own list staying
    // unchanged.
    serverConnection->FindBestServerFromPing(std::vector(serverConnection->ServerList()));
}
