#pragma once
#include "net/match/MatchPacket.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MessageBuilder.hpp"
#include <vector>

class ServerClock;

struct SessionKeys {
    PacketKey clientWrite = MatchPacket::INITIAL_KEY, serverWrite = MatchPacket::INITIAL_KEY;
};

// A UDP port for games, with the sealing of packets. It answers the first packet of a visit itself: who does not hold
// the initial key gets no further.
class MatchPort {
public:
    // On the first port from there on that is free; 0 is any.
    MatchPort(int mostPeers, const ServerClock& clock, uint16_t firstPort = 0);

    struct Event {
        int peer;
        const fb::NetMessageTable* message;   // until the next call of Next; none: the peer has left
    };
    // None when nothing more has happened. What is damaged or foreign is skipped.
    std::optional<Event> Next();

    void Send(int peer, ByteView message, ePacketKind kind = ePacketKind::Message, bool mayGetLost = false);
    void UseKeys(int peer, const SessionKeys& keys);
    void Disconnect(int peer) { transport->Disconnect(peer); }   // after what was sent has arrived
    void Drop(int peer);                                         // at once; no event follows
    void Flush() { transport->Flush(); }

    static constexpr const char* ADDRESS = "127.0.0.1";   // these servers are for the games of this machine
    uint16_t Port() const { return transport->Port(); }
    int Socket() const { return transport->Socket(); }
    bool IsInUse() const { return peersInUse > 0; }
    bool HasGotAll(int peer) const { return transport->HasGotAll(peer); }

private:
    struct Peer {
        SessionKeys keys;
        bool hasAsked = false;
        uint64_t sequence = 0;
    };
    void Greet(int peer, ByteView request);

    const ServerClock& clock;
    std::unique_ptr<MatchTransport> transport;
    std::vector<Peer> peers;
    int peersInUse = 0;
    Bytes opened, sealed;
    Bytes received;   // the message whose tables are being answered
    size_t nextTable = 0;
    int receivedFrom = 0;
};
