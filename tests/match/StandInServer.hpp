#pragma once
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MessageBuilder.hpp"
#include <functional>
#include <map>
#include <set>

// A matchmaking and game server in one, with the manners of the real ones until a test spoils them.
class StandInServer {
public:
    StandInServer() : transport(MatchTransport::Listen("127.0.0.1", 0, 16)) {}
    void Step();

    ServerSettings Settings() const { return {"127.0.0.1", transport->Port()}; }
    void Send(int peer, ByteView message, ePacketKind kind = ePacketKind::Message);

    std::set<fb::NetMessageType> ignored;   // gets no answer
    std::set<fb::NetMessageType> fatal;     // makes it say goodbye
    std::optional<fb::NMatchError> error;   // answers the next connection request
    bool refusesPings = false;
    bool hasOpponent = false;   // whoever wants to leave the search is invited to the room all the same
    std::vector<fb::NetMessageType> received;
    std::function<void(const fb::NetMessageTable&)> onMessage;
    std::unique_ptr<MatchTransport> transport;

private:
    struct Visit {
        bool hasSessionKeys = false;
        uint64_t sequence = uint64_t(1) << 32;   // never one that the game has used under the same key
        uint64_t next = 0;                       // of the game's packets
    };

    void Receive(int peer, ByteView packet);
    void Invite(int peer);
    void Answer(int peer, const fb::NetMessageTable& message);

    std::map<int, Visit> visits;
    Bytes sealed, opened;
};

inline const PacketKey CLIENT_KEY = {1, 2, 3}, SERVER_KEY = {4, 5, 6};
