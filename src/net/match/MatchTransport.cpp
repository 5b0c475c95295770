/*
 * Carries packets over ENet, which gets only IPv4 addresses here; for an IPv6 server it talks over
 * loopback to a relay. Listen and Connect make the ENet host, and Next then does the work for
 * both: it frees the last packet, sets ENet's clock, lets ENet receive and send, and hands out at
 * most one event. Next, Flush and Drop make ENet send, so they set the clock first and give the
 * relay a turn afterwards. Peers go by their index in the host's array.
 */
#include "net/match/MatchTransport.hpp"
#include "engine/core/Record.hpp"
#include "net/match/Ipv6Relay.hpp"
#include "net/match/MatchPacket.hpp"
#include <arpa/inet.h>
#include <cstring>
#include <enet/enet.h>
#include <netdb.h>
#include <stdexcept>

KV_ENUM(eTransportEvent, Connect, Disconnect, Receive)

constexpr size_t CHANNELS = 1;
constexpr int MOST_TOO_LONG = 1000;            // datagrams at once
constexpr enet_uint32 MOST_ROUND_TRIP = 600;   // ms

// An address in figures; host names have none.
static std::optional<sockaddr_storage> Parse(const std::string& address, uint16_t port) {
    // With figures only, getaddrinfo asks no name server and so does not hold up the caller.
    const addrinfo hints{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_DGRAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return {};
    sockaddr_storage result{};
    std::memcpy(&result, found->ai_addr, found->ai_addrlen);
    freeaddrinfo(found);
    return result;
}

int DetectConnectionType(const std::string& address) {
    const auto parsed = Parse(address, 0);
    return parsed && parsed->ss_family != AF_INET ? 1 : 0;
}

static ENetAddress ToEnet(const sockaddr_storage& address) {
    // ENet wants the address in network order but the port in the machine's own, so only the port
    // is turned. For an IPv6 address the result means nothing, and Connect replaces it.
    const auto& ipv4 = reinterpret_cast<const sockaddr_in&>(address);
    return {ipv4.sin_addr.s_addr, ntohs(ipv4.sin_port)};
}

void MatchTransport::HostDeleter::operator()(_ENetHost* host) const { enet_host_destroy(host); }

MatchTransport::MatchTransport(_ENetHost* host, std::function<int64_t()> ms) : host(host), ms(std::move(ms)) {
    // The 64 bytes over the largest payload leave room for a packet's head and seal.
    host->maximumPacketSize = MatchPacket::MOST_RECEIVED + 64;
    host->maximumWaitingData = 8 * host->maximumPacketSize;
}

MatchTransport::~MatchTransport() {
    // A packet that ENet has handed out is no longer the host's, so destroying the host would
    // leave it behind.
    if (received) enet_packet_destroy(received);
}

std::unique_ptr<MatchTransport> MatchTransport::Listen(const std::string& address, uint16_t port,
                                                       int mostPeers, std::function<int64_t()> ms) {
    const auto parsed = Parse(address, port);
    if (!parsed || parsed->ss_family != AF_INET) throw std::runtime_error(address + " is no IPv4 address");
    const ENetAddress own = ToEnet(*parsed);
    ENetHost* host = enet_host_create(&own, size_t(mostPeers), CHANNELS, 0, 0);
    if (!host) throw std::runtime_error("Port " + std::to_string(port) + " is not free for matches");
    return std::unique_ptr<MatchTransport>(new MatchTransport(host, std::move(ms)));
}

std::unique_ptr<MatchTransport> MatchTransport::Connect(const std::string& address, uint16_t port) {
    const auto parsed = Parse(address, port);
    if (!parsed) return nullptr;
    const bool isIpv6 = parsed->ss_family == AF_INET6;
    const ENetAddress loopback{htonl(INADDR_LOOPBACK), ENET_PORT_ANY};
    // An IPv6 game needs its ENet host on loopback, where the relay can reach it; otherwise the
    // system picks address and port.
    ENetHost* host = enet_host_create(isIpv6 ? &loopback : nullptr, 1, CHANNELS, 0, 0);
    if (!host) return nullptr;
    std::unique_ptr<MatchTransport> transport(new MatchTransport(host, &Clock::Ms));
    ENetAddress server = ToEnet(*parsed);
    if (isIpv6) {
        try {
            const auto& ipv6 = reinterpret_cast<const sockaddr_in6&>(*parsed);
            // The host must exist by now: the relay is told its port, and the relay's own port
            // then takes the server's place.
            transport->relay = std::make_unique<Ipv6Relay>(ipv6, transport->Port());
        } catch (const std::runtime_error&) {
            return nullptr;   // this machine has no IPv6
        }
        server = {htonl(INADDR_LOOPBACK), transport->relay->Port()};
    }
    if (!enet_host_connect(host, &server, CHANNELS, 0)) return nullptr;
    return transport;
}

// Before it sends: ENet would measure by the system's date, and take its peers for gone when somebody sets that.
void MatchTransport::TellTime() const { enet_time_set(uint32_t(ms())); }

std::optional<TransportEvent> MatchTransport::Next() {
    // This ends the view that the last Receive gave out. The pointer is cleared at once, so that
    // the destructor does not free the packet again.
    if (received) enet_packet_destroy(std::exchange(received, nullptr));
    TellTime();
    if (relay) relay->Inward();
    ENetEvent event;
    int result = -1;
    // Each datagram that is too long for ENet ends its work: strangers could hold up everybody with them.
    for (int tries = 0; result < 0 && tries < MOST_TOO_LONG; ++tries)
        result = enet_host_service(host.get(), &event, 0);
    if (relay) relay->Outward();
    // Somebody who repeats old datagrams makes the way look longer than it is, and then nothing lost is sent again.
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
        // ENet first repeats a lost reliable packet after the round trip plus four times its
        // variance: at most 600 + 4 * 300 = 1800 ms within these limits.
        peer.roundTripTime = std::min(peer.roundTripTime, MOST_ROUND_TRIP);
        peer.roundTripTimeVariance = std::min(peer.roundTripTimeVariance, MOST_ROUND_TRIP / 2);
    }
    if (result <= 0) return {};
    const int peer = int(event.peer - host->peers);
    switch (event.type) {
    case ENET_EVENT_TYPE_CONNECT:
        // Over a road of changing length ENet would send less and less, until a match stands still.
        enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                     ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
        return TransportEvent{eTransportEvent::Connect, peer, {}};
    case ENET_EVENT_TYPE_DISCONNECT: return TransportEvent{eTransportEvent::Disconnect, peer, {}};
    case ENET_EVENT_TYPE_RECEIVE:
        // Kept until the next call, since the event shows its bytes without a copy.
        received = event.packet;
        return TransportEvent{eTransportEvent::Receive, peer, {received->data, received->dataLength}};
    case ENET_EVENT_TYPE_NONE: break;
    }
    return {};
}

// The number is not checked: it must be at least 0 and less than the host's count of peers.
_ENetPeer* MatchTransport::Peer(int peer) const { return &host->peers[peer]; }

bool MatchTransport::Send(int peer, ByteView packet, bool mayGetLost) {
    // Without the fragment flag ENet would send a packet too big for one datagram reliably, even
    // when it may get lost.
    const auto flags = mayGetLost ? ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT : ENET_PACKET_FLAG_RELIABLE;
    ENetPacket* sent = enet_packet_create(packet.data(), packet.size(), flags);
    if (enet_peer_send(Peer(peer), 0, sent) == 0) return true;
    // ENet takes the packet over only when enet_peer_send succeeds.
    enet_packet_destroy(sent);
    return false;
}

void MatchTransport::Flush() {
    TellTime();
    enet_host_flush(host.get());
    if (relay) relay->Outward();
}

void MatchTransport::Disconnect(int peer) { enet_peer_disconnect_later(Peer(peer), 0); }
void MatchTransport::Drop(int peer) {
    // enet_peer_disconnect_now sends its word within the call, hence the time before it and the
    // relay after it.
    TellTime();
    enet_peer_disconnect_now(Peer(peer), 0);
    if (relay) relay->Outward();
}

uint16_t MatchTransport::Port() const { return host->address.port; }
int MatchTransport::Socket() const { return host->socket; }
bool MatchTransport::IsConnected(int peer) const { return Peer(peer)->state == ENET_PEER_STATE_CONNECTED; }
bool MatchTransport::IsInUse(int peer) const { return Peer(peer)->state != ENET_PEER_STATE_DISCONNECTED; }
// A reliable packet counts only once Next or Flush has sent it, so right after Send this may still
// be true.
bool MatchTransport::HasGotAll(int peer) const { return Peer(peer)->reliableDataInTransit == 0; }
uint32_t MatchTransport::RoundTripMs(int peer) const { return Peer(peer)->roundTripTime; }
float MatchTransport::PacketLoss(int peer) const {
    // ENet counts loss in parts of 65,536: 16,384 gives 0.25.
    return float(Peer(peer)->packetLoss) / float(ENET_PEER_PACKET_LOSS_SCALE);
}

std::string MatchTransport::Diagnostics() const {
    std::string line;
    const auto add = [&](const char* label, uint64_t value) { line += label + std::to_string(value); };
    add("ConnectedPeers: ", host->connectedPeers);
    add(" CS: ", 0);   // it continues only within a call
    add(" INCBw: ", host->incomingBandwidth);
    add(" OUTBw: ", host->outgoingBandwidth);
    add(" TRP: ", host->totalReceivedPackets);
    add(" TSP: ", host->totalSentPackets);
    const ENetPeer& peer = *Peer(SERVER);
    add(" CPState: ", uint64_t(peer.state));
    add(" CPRDiT: ", peer.reliableDataInTransit);
    add(" CPRTT: ", peer.roundTripTime);
    add(" CPTMax: ", peer.timeoutMaximum);
    add(" CPWS: ", peer.windowSize);
    add(" CPPT: ", peer.packetThrottle);
    add(" CPPL: ", peer.packetsLost);
    add(" CPPS: ", peer.packetsSent);
    add(" CPCId: ", peer.connectID);
    return line;
}
