#pragma once
#include "engine/core/Bytes.hpp"
#include "engine/core/Clock.hpp"
#include <functional>
#include <memory>
#include <optional>
#include <string>

class Ipv6Relay;
struct _ENetHost;
struct _ENetPeer;
struct _ENetPacket;

enum class eTransportEvent { Connect = 1, Disconnect, Receive };

struct TransportEvent {
    eTransportEvent type;
    int peer;          // its number serves again after its Disconnect
    ByteView packet;   // of a Receive, until the next call of Next
};

// Packets that arrive, and in the order in which they were sent, over UDP. Games use it with one peer, match servers
// with many. Nothing in it ever waits; it works while Next is called.
class MatchTransport {
public:
    static constexpr int SERVER = 0;   // the peer of a game

    // Throws std::runtime_error when it cannot have the port; 0 takes a free one. By `ms` it notices who is gone.
    static std::unique_ptr<MatchTransport> Listen(const std::string& address, uint16_t port, int mostPeers,
                                                  std::function<int64_t()> ms = &Clock::Ms);
    // None when the address is no IPv4 or IPv6 address in figures. Connect, the event, follows.
    static std::unique_ptr<MatchTransport> Connect(const std::string& address, uint16_t port);
    ~MatchTransport();   // without a word to the peers

    std::optional<TransportEvent> Next();   // none when nothing more has happened
    // False unless the peer is connected. The packet leaves with the next call of Next or Flush.
    // One that may get lost is not sent again, and holds up none that comes after it.
    bool Send(int peer, ByteView packet, bool mayGetLost = false);
    void Flush();
    void Disconnect(int peer);   // after what was sent has arrived; the event Disconnect follows
    void Drop(int peer);         // at once, with a word that may get lost, and without an event

    uint16_t Port() const;
    int Socket() const;   // readable when there is something for Next
    bool IsConnected(int peer) const;
    bool IsInUse(int peer) const;     // connected, or on the way to it or from it
    bool HasGotAll(int peer) const;   // that left and must arrive; a peer that is gone never says so
    uint32_t RoundTripMs(int peer) const;
    float PacketLoss(int peer) const;   // 0 to 1
    std::string Diagnostics() const;    // one line about the host and its first peer

private:
    MatchTransport(_ENetHost* host, std::function<int64_t()> ms);
    void TellTime() const;
    _ENetPeer* Peer(int peer) const;

    struct HostDeleter {
        void operator()(_ENetHost* host) const;
    };
    std::unique_ptr<_ENetHost, HostDeleter> host;
    const std::function<int64_t()> ms;
    std::unique_ptr<Ipv6Relay> relay;
    _ENetPacket* received = nullptr;   // the one that the last event shows
};

// 0 IPv4, also for what is no address, or 1 IPv6.
int DetectConnectionType(const std::string& address);
