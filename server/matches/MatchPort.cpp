/*
 * Turns what the transport receives into messages for the server, handed out one table at a time,
 * and seals whatever goes back. Next does the receiving: it keeps the state of each peer, lets
 * Greet answer a connection request and opens other packets with the keys of their sender. A peer
 * starts on the initial keys, and UseKeys switches him to those of his session.
 */
#include "server/matches/MatchPort.hpp"
#include "engine/core/Cipher.hpp"
#include "server/ServerClock.hpp"

// Apart from those of games: before the session both sides seal with the same key.
constexpr uint64_t FIRST_SEQUENCE = uint64_t(1) << 32;

static std::unique_ptr<MatchTransport> ListenFrom(uint16_t port, int mostPeers, const ServerClock& clock) {
    while (true) {
        try {
            return MatchTransport::Listen(MatchPort::ADDRESS, port, mostPeers,
                                          [&clock] { return clock.Ms(); });
        } catch (const std::runtime_error&) {
            // A taken port leads to the next one. After 65535 the number wraps to 0, which asks
            // for any free port, so only a failure at 0 is final.
            if (port++ == 0) throw;
        }
    }
}

MatchPort::MatchPort(int mostPeers, const ServerClock& clock, uint16_t firstPort)
    : clock(clock), transport(ListenFrom(firstPort, mostPeers, clock)), peers(size_t(mostPeers)) {}

std::optional<MatchPort::Event> MatchPort::Next() {
    while (true) {
        // Counted from 1, as 0 means that no message is in hand. A message with two tables is
        // given out over two calls, and the third goes back to the transport.
        if (nextTable > 0) {
            const auto* tables = fb::GetNetMessage(received.data())->Message();
            if (nextTable <= tables->size()) {
                const auto* table = tables->Get(flatbuffers::uoffset_t(nextTable++ - 1));
                return Event{receivedFrom, table};
            }
            nextTable = 0;
        }
        const auto event = transport->Next();
        if (!event) return {};
        Peer& peer = peers[size_t(event->peer)];
        if (event->type == eTransportEvent::Connect) {
            // The place may have had another peer before: this also brings back the initial keys
            // and clears hasAsked.
            peer = {.sequence = FIRST_SEQUENCE};
            ++peersInUse;
        } else if (event->type == eTransportEvent::Disconnect) {
            --peersInUse;
            return Event{event->peer, nullptr};
        } else if (MatchPacket::LooksLikeConnectionRequest(event->packet)) {
            Greet(event->peer, event->packet);
        } else {
            try {
                const auto packet = MatchPacket::Open(event->packet, peer.keys.clientWrite, opened);
                if (!packet || packet->kind != ePacketKind::Message) continue;
                const fb::NetMessage* message = ReadNetMessage(packet->payload);
                if (!message || !message->Message()) continue;
                // Tables that Next returns point into this copy, so it is replaced only after the
                // last of them has been given out.
                received.assign(packet->payload.begin(), packet->payload.end());
                receivedFrom = event->peer;
                nextTable = 1;
            } catch (const CipherError&) {
                // Not from a game that knows the key: it may go on trying, and nobody notices.
            }
        }
    }
}

void MatchPort::Greet(int index, ByteView request) {
    Peer& peer = peers[size_t(index)];
    // One answer for each connection; further requests are ignored until a new Connect resets the
    // peer.
    if (std::exchange(peer.hasAsked, true)) return;
    MessageBuilder message;
    // A request too short for this gives an empty view, as subspan must not reach past the end.
    const ByteView version = request.size() > 2 + MatchPacket::VERSION.size()
                                 ? request.subspan(2, MatchPacket::VERSION.size())
                                 : ByteView();
    if (MatchPacket::IsConnectionRequest(request, uint64_t(clock.UnixSeconds()))) {
        Send(index, message.Finish(fb::CreateNetMatchChallengeRequest(message)));
    } else if (AsText(version) != MatchPacket::VERSION) {
        Send(index,
             message.Finish(fb::CreateNetMatchErrorResponse(message, 0, fb::NMatchError::VersionMismatch)));
    } else {
        Send(index, message.Finish(fb::CreateNetMatchErrorResponse(message, 0, fb::NMatchError::Handshake)));
    }
}

void MatchPort::Send(int index, ByteView message, ePacketKind kind, bool mayGetLost) {
    Peer& peer = peers[size_t(index)];
    // The sequence rises with each packet and goes on across a change of keys.
    transport->Send(index, MatchPacket::Seal(kind, peer.sequence++, message, peer.keys.serverWrite, sealed),
                    mayGetLost);
}

// Counts from the next packet in both directions, so an answer that the peer must read with his
// old keys has to be sent first.
void MatchPort::UseKeys(int index, const SessionKeys& keys) { peers[size_t(index)].keys = keys; }

void MatchPort::Drop(int index) {
    // Without this a second Drop would count the same peer down twice.
    if (!transport->IsInUse(index)) return;
    transport->Drop(index);
    --peersInUse;
}
