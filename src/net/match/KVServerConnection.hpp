#pragma once
#include "core/Event.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/MatchPacket.hpp"
#include "net/match/ServerRecords.hpp"

class BadRoad;
class ConnectionState;
class MatchTransport;
class MessageHandler;
struct FriendChallengeData;
enum class eReachability;
namespace KV::Morvane::fb {
struct NetMatchErrorResponse;
}
namespace fb = KV::Morvane::fb;

enum class eServerConnectionEvent {
    Connect,
    Disconnect,
    ConnectTimeout,
    FailedToConnect,
    LeftMatchMaking,
    VersionMismatch
};

// The battle that is played over the connection.
class IMatchBattle {
public:
    virtual ~IMatchBattle() = default;
    virtual bool HasResults() const = 0;   // then a lost server is no loss any more
    virtual void OnGamePlayLostConnection() = 0;
};

// The way to the match servers, one for as long as the program runs. It pings the matchmaking servers, visits the best
// one, and goes on to the game server that is named there. Its state decides what to send and when to move on.
class KVServerConnection {
public:
    KVServerConnection();
    ~KVServerConnection();   // says goodbye: who closes the game has left his match

    void Tick(float dt);   // once a frame

    void FindBestServerFromPing(const std::vector<ServerSettings>& servers);
    void ConnectToBestServer(const std::vector<ServerSettings>& servers, const std::string& roomName);
    void StartDirectChallenge();   // with challengeData
    void EndChallenge();           // played or given up: the friend hears of it no more

    // Several may listen. The states are the current one, or the new and the old one.
    Event<eServerConnectionEvent, ConnectionState&> OnServerEvent;
    Event<ConnectionState&, ConnectionState&> OnStateChange;

    std::vector<PingServerResults> pingServerResults;
    int bestServerIndex = -1;   // among ServerList; -1 when none answered
    bool pingInProgress = false;
    eReachability networkReachability{};      // of the device, when the last ping began
    std::string connectedToServerName;        // of the latest server, for the ping display
    Ptr<FriendChallengeData> challengeData;   // the next search meets this friend
    std::weak_ptr<IMatchBattle> battle;       // set by whoever owns it
    const std::vector<ServerSettings>& ServerList() const { return serverSettings; }
    ConnectionState& State() const { return *state; }

    bool IsConnected() const;   // to the game server, or on the way there
    uint32_t RoundTripMs() const;
    float PacketLoss() const;   // 0 to 1

    // The message is complete, as MessageBuilder leaves it. Without a server it is dropped.
    void Send(ByteView message);
    void Disconnect();        // once everything sent has arrived
    void ForceDisconnect();   // the same, and the state waits for it no longer than 3 s

    // For the states.
    void SetState(Ptr<ConnectionState> newState);
    void RaiseEvent(eServerConnectionEvent event, ConnectionState& from) { OnServerEvent(event, from); }
    // A failure reaches the state before this returns.
    void ConnectToAddress(const std::string& host, uint16_t port);
    void SendConnectionRequest();
    void HandleNetMesage(ByteView packet);
    void Disconnected();   // the game server is gone
    void CleanupClientHost();
    bool HasPeer() const;
    void DefaultWriteKeys();
    void UseSessionKeys();
    void LogHostAndPeer() const;
    const std::string& GetMultiServerAddress() const;
    MessageHandler& Messages() { return *messageHandler; }
    ByteView CurrentMessage() const { return currentMessage; }   // while its tables are handled
    static double GetTimeStampInMS();                            // since 1970, with fractions

    int connectionType = 0;   // of the last server: 0 IPv4, 1 IPv6
    std::string roomName;

    // The room that a matchmaking server has reserved.
    bool hasReservedRoom = false;
    uint64_t matchingId = 0, roomId = 0, handoffId = 0;
    std::string multiServerAddress, multiServerIP6Address;
    uint16_t multiServerPort = 0;

private:
    void OnConnectionRequestError(const fb::NetMatchErrorResponse& message);

    std::vector<ServerSettings> serverSettings;
    Ptr<ConnectionState> state;
    std::vector<Ptr<ConnectionState>> leftStates;   // in this frame: one of them may still be at work
    std::unique_ptr<MatchTransport> transport;
    bool hasNewTransport = false;    // since this frame began to read
    std::unique_ptr<BadRoad> road;   // only when a developer wants one
    std::unique_ptr<MessageHandler> messageHandler;
    PacketKey clientWriteKey, serverWriteKey;
    uint64_t messageSequence = 0;
    Bytes sealed, opened;
    ByteView currentMessage;
};
