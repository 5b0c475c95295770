/*
 * Runs one connection that is used by one state after another. Tick lets the current state act and
 * then feeds it the transport's events; HandleNetMesage opens packets and spreads them, snapshots
 * straight to the state and messages through the handlers. SetState swaps states, ConnectToAddress
 * replaces the transport, and both can call into a state before they return, so callers must have
 * their own fields in order first. Keys and sequence number belong to the connection:
 * DefaultWriteKeys comes before a handshake, SendConnectionRequest resets the count, and
 * UseSessionKeys follows acceptance.
 */
#include "net/match/KVServerConnection.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "core/DebugLog.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Record.hpp"
#include "net/match/BadRoad.hpp"
#include "net/match/ChallengeServerState.hpp"
#include "net/match/ConnectToMatchServerState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MessageHandler.hpp"
#include "net/match/PingServersState.hpp"
#include <chrono>

KV_ENUM(eServerConnectionEvent, Connect, Disconnect, ConnectTimeout, FailedToConnect, LeftMatchMaking,
        VersionMismatch)

constexpr uint64_t REQUEST_LIFETIME = 5;   // seconds

KVServerConnection::KVServerConnection() : messageHandler(std::make_unique<MessageHandler>()) {
    DefaultWriteKeys();
    messageHandler->RegisterMessage(this, &KVServerConnection::OnConnectionRequestError);
    SetState(Ptr<NullServerState>::Make());
}

KVServerConnection::~KVServerConnection() {
    if (transport) transport->Drop(MatchTransport::SERVER);
}

void KVServerConnection::Tick(float dt) {
    // States left in the last frame are let go only here, before any state is at work in this one.
    leftStates.clear();
    // Whatever happens now, the state of this moment gets all of it.
    const auto current = state;
    hasNewTransport = false;
    current->Tick(dt);
    // An event may make the state connect elsewhere or drop the transport, so both are tested
    // again each time. Example: an event leads to a new state that connects; the loop stops, and
    // the next Tick reads the new transport with that state as current.
    while (transport && !hasNewTransport) {   // what the next server says is for the state that went there
        if (road) road->Step();
        const auto event = transport->Next();
        if (!event) return;
        current->HandleEvent(*event);
    }
}

void KVServerConnection::FindBestServerFromPing(const std::vector<ServerSettings>& servers) {
    DebugLog::Add("KVServerConnection::FindBestServerFromPing {0}", servers.size());
    serverSettings = servers;
    SetState(Ptr<PingServersState>::Make());
}

void KVServerConnection::ConnectToBestServer(const std::vector<ServerSettings>& servers,
                                             const std::string& room) {
    // Room and servers are stored before SetState, as the new state is entered, and may read them,
    // before that returns.
    roomName = room;
    serverSettings = servers;
    SetState(Ptr<ConnectToMatchServerState>::Make());
}

void KVServerConnection::StartDirectChallenge() { SetState(Ptr<ChallengeServerState>::Make(challengeData)); }

void KVServerConnection::EndChallenge() {
    const auto challenge = std::exchange(challengeData, nullptr);
    if (!challenge) return;
    const auto request = Ptr<DeleteFriendChallengeRequest>::Make();
    request->challengeId = challenge->id;
    KivApiServer::SendRequest("friends/deleteChallenge", request, {});
}

void KVServerConnection::SetState(Ptr<ConnectionState> newState) {
    const auto old = state;
    if (old) {
        // The caller may be a method of the old state itself; this reference keeps the object
        // alive until a later Tick.
        leftStates.push_back(old);
        old->OnLeaveState();
    }
    state = std::move(newState);
    state->serverConnection = this;
    state->OnEnterState();   // may well go on to another state at once
    // When entering goes on to another state, the inner change is reported first. Example: A gives
    // way to B, which at once sets C; listeners get C with B, then C with A, and never hear of B
    // as the new state.
    if (old) OnStateChange(*state, *old);
}

void KVServerConnection::ConnectToAddress(const std::string& host, uint16_t port) {
    DebugLog::Add("KVServerConnection::ConnectToAddress {0}:{1}", host, int(port));
    connectedToServerName.clear();
    // The old transport goes before road is replaced, as it may have been connected by way of that
    // road's port.
    CleanupClientHost();
    if (host.empty()) {
        DebugLog::Add("KVServerConnection::ConnectToAddress - Host is NULL or Empty");
        state->OnFailedToConnect(nullptr);
        return;
    }
    connectionType = DetectConnectionType(host);
    road = BadRoad::FromSettings(port);
    transport = MatchTransport::Connect(host, road ? road->Port() : port);
    hasNewTransport = true;
    if (transport) {
        DebugLog::Add("KVServerConnection::ConnectToAddress - Resolved host is: ENET Host: {0} Port: {1}",
                      host, int(port));
        LogHostAndPeer();
        return;
    }
    DebugLog::Add("KVServerConnection::ConnectToAddress - Failed to resolve host");
    state->OnFailedToConnect(nullptr);
}

void KVServerConnection::Send(ByteView message) {
    if (!transport) {
        DebugLog::Add("KVServerConnection::Send {0} - {1}", !HasPeer(), !transport);
        return;
    }
    try {
        const ByteView packet =
            MatchPacket::Seal(ePacketKind::Message, messageSequence, message, clientWriteKey, sealed);
        transport->Send(MatchTransport::SERVER, packet);
        // Counted only after sending, so a message that could not be sealed uses up no number.
        ++messageSequence;
    } catch (const CipherError& error) {
        DebugLog::Add("KVServerConnection::Exception when encrypting {0}", error.what());
    }
}

void KVServerConnection::SendConnectionRequest() {
    if (!transport) return DebugLog::Add("KVServerConnection::SendConnectionRequest - clientPeer is NULL");
    messageSequence = 1;   // the request itself took the first
    // The device's clock may be wrong, and what the game knows of the server's stands still while the device sleeps.
    const int64_t now = std::max(KivApiServer::CurrentUnixTime(), Clock::UnixSeconds());
    // The later clock wins: with 1000 from one and 940 from the other, now is 1000 and the request
    // carries 1005.
    transport->Send(MatchTransport::SERVER,
                    MatchPacket::ConnectionRequest(uint64_t(now) + REQUEST_LIFETIME, clientWriteKey));
}

void KVServerConnection::HandleNetMesage(ByteView packet) {
    try {
        const auto received = MatchPacket::Open(packet, serverWriteKey, opened);
        if (!received) return;
        if (received->kind == ePacketKind::Snapshot) {
            state->OnNetPacket(received->payload);
            return;
        }
        // Set for the handlers' use only: the view is emptied after them, so a handler that wants
        // the message for longer must keep it itself.
        currentMessage = received->payload;
        messageHandler->GetIncomingMessages(currentMessage);
        currentMessage = {};
    } catch (const CipherError& error) {
        DebugLog::Add("KVServerConnection::Exception when decrypting {0}", error.what());
    }
}

void KVServerConnection::Disconnect() {
    DebugLog::Add("KVServerConnection::Disconnect");
    if (transport) transport->Disconnect(MatchTransport::SERVER);
}

void KVServerConnection::ForceDisconnect() {
    DebugLog::Add("KVServerConnection::ForceDisconnect");
    Disconnect();
    state->ForceDisconnect();
}

void KVServerConnection::Disconnected() {
    DebugLog::Add("KVServerConnection::Disconnected");
    CleanupClientHost();
    auto& lost = *state;
    if (!dynamic_cast<JoinMultiServerState*>(&lost)) return;
    // Locking holds the battle for the calls below, even if its owner lets go of it meanwhile.
    // With results in, the state stays as it is.
    const auto running = battle.lock();
    if (running && running->HasResults()) return;
    if (running) {
        DebugLog::Add("KVServerConnection::Disconnected - Gameplay Lost Connection");
        // Resting comes before telling the battle, so whatever state its reaction sets is not
        // overwritten here.
        SetState(Ptr<NullServerState>::Make());
        running->OnGamePlayLostConnection();
        return;
    }
    // Nobody waits for a battle on a server that is gone.
    RaiseEvent(eServerConnectionEvent::Disconnect, lost);
    // A listener may have moved on to another state already; that one must stay. The reference
    // remains good for the comparison because leftStates still holds the old object.
    if (state.get() == &lost) SetState(Ptr<NullServerState>::Make());
}

void KVServerConnection::CleanupClientHost() { transport.reset(); }

void KVServerConnection::OnConnectionRequestError(const fb::NetMatchErrorResponse& message) {
    DebugLog::Add("KVServerConnection::OnConnectionRequestError");
    state->OnFailedToConnect(&message);
}

void KVServerConnection::DefaultWriteKeys() { clientWriteKey = serverWriteKey = MatchPacket::INITIAL_KEY; }

void KVServerConnection::UseSessionKeys() {
    const auto take = [](const Bytes& from, PacketKey& key) {
        // A key of another length, an empty one included, is passed over and the key in use stays;
        // the two directions are judged separately.
        if (from.size() == key.size()) std::copy(from.begin(), from.end(), key.begin());
    };
    take(PlayerManager::clientWriteKey, clientWriteKey);
    take(PlayerManager::serverWriteKey, serverWriteKey);
}

const std::string& KVServerConnection::GetMultiServerAddress() const {
    return connectionType == 0 ? multiServerAddress : multiServerIP6Address;
}

bool KVServerConnection::HasPeer() const { return transport && transport->IsInUse(MatchTransport::SERVER); }
bool KVServerConnection::IsConnected() const {
    return HasPeer() && dynamic_cast<const JoinMultiServerState*>(state.get());
}
uint32_t KVServerConnection::RoundTripMs() const {
    return transport ? transport->RoundTripMs(MatchTransport::SERVER) : 0;
}
float KVServerConnection::PacketLoss() const {
    return transport ? transport->PacketLoss(MatchTransport::SERVER) : 0;
}

void KVServerConnection::LogHostAndPeer() const {
    DebugLog::Add(transport ? transport->Diagnostics() : "_clientHost is null clientPeer is null");
}

double KVServerConnection::GetTimeStampInMS() {
    if (Clock::IsFixedStep()) return double(Clock::UnixMs());   // the same in every run
    using namespace std::chrono;
    // A double duration keeps the part below a millisecond: 1234567 microseconds become 1234.567.
    return duration<double, std::milli>(system_clock::now().time_since_epoch()).count();
}
