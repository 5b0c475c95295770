/*
 * Plays the server's side of a match connection, one Step at a time. Step drains the transport and
 * hands packets to Receive, which answers connection requests directly, and otherwise opens the
 * packet, checks its sequence, records its type and lets the test look at it before Answer
 * replies. Replies go through Send, which picks key and sequence from the peer's Visit. That entry
 * is the state both directions share, so a change of keys counts from the next Send or Receive on.
 */
#include "tests/match/StandInServer.hpp"
#include "account/KivApiServer.hpp"
#include "net/match/MatchUpdate.hpp"
#include <doctest/doctest.h>

void StandInServer::Step() {
    // Transport is public and a test may reset it; Step then does nothing.
    while (transport) {
        const auto event = transport->Next();
        if (!event) return;
        // Other events, a Disconnect for instance, start the peer's visit afresh, so that a peer
        // number used again inherits neither keys nor sequences.
        if (event->type == eTransportEvent::Receive)
            Receive(event->peer, event->packet);
        else
            visits[event->peer] = {};
    }
}

void StandInServer::Send(int peer, ByteView message, ePacketKind kind) {
    Visit& visit = visits[peer];
    const PacketKey& key = visit.hasSessionKeys ? SERVER_KEY : MatchPacket::INITIAL_KEY;
    transport->Send(peer, MatchPacket::Seal(kind, visit.sequence++, message, key, sealed));
}

void StandInServer::Receive(int peer, ByteView packet) {
    MessageBuilder message;
    if (MatchPacket::IsConnectionRequest(packet, uint64_t(KivApiServer::CurrentUnixTime()))) {
        // The exchange empties error, so it answers one request and the next is challenged again.
        // NONE in ignored stands for the connection request, and an error goes out even then.
        if (error)
            Send(peer,
                 message.Finish(fb::CreateNetMatchErrorResponse(message, 0, *std::exchange(error, {}))));
        else if (!ignored.contains(fb::NetMessageType::NONE))
            Send(peer, message.Finish(fb::CreateNetMatchChallengeRequest(message)));
        return;
    }
    const PacketKey& key = visits[peer].hasSessionKeys ? CLIENT_KEY : MatchPacket::INITIAL_KEY;
    const auto payload = MatchPacket::Open(packet, key, opened);
    // Gaps are allowed, repeats and steps back are not: after 7 has come, next is 8, and a 6 or
    // another 7 fails the check.
    CHECK(payload->sequence >= visits[peer].next);
    visits[peer].next = payload->sequence + 1;
    const auto& entry = *ReadNetMessage(payload->payload)->Message()->Get(0);
    received.push_back(entry.Data_type());
    // Runs before fatal and ignored are consulted, so a test can still decide here what becomes of
    // this very message.
    if (onMessage) onMessage(entry);
    if (fatal.contains(entry.Data_type()))
        transport->Disconnect(peer);
    else if (!ignored.contains(entry.Data_type()))
        Answer(peer, entry);
}

void StandInServer::Invite(int peer) {
    MessageBuilder message;
    Send(peer, message.Finish(fb::CreateNetMatchJoinReservedRoomRequestDirect(
                   message, 11, 12, 13, "127.0.0.1", "::1", transport->Port())));
}

void StandInServer::Answer(int peer, const fb::NetMessageTable& entry) {
    using enum fb::NetMessageType;
    MessageBuilder message;
    switch (entry.Data_type()) {
    case NetMatchPingRequest:
        Send(peer, message.Finish(fb::CreateNetMatchPingResponse(
                       message, !refusesPings, entry.Data_as_NetMatchPingRequest()->Timestamp())));
        return;
    case NetMatchChallengeResponse:   // only a matchmaking server is told who comes
        // Set before the reply is sent, so the acceptance itself is already sealed with
        // SERVER_KEY.
        visits[peer].hasSessionKeys = entry.Data_as_NetMatchChallengeResponse()->PlayerId() != 0;
        Send(peer, message.Finish(fb::CreateNetMatchConnectionAcceptedDirect(message, "Ember")));
        return;
    case NetMatchMatchMakingCriteria:
    case NetMatchPracticeRequest: return Invite(peer);
    case NetMatchLeaveMatchMakingRequest:
        // The invitation goes out first, and the response after it then says that leaving has
        // failed.
        if (hasOpponent) Invite(peer);
        Send(peer, message.Finish(fb::CreateNetMatchLeaveMatchMakingResponse(message, !hasOpponent)));
        return;
    case NetMultiJoinRoomRequest: {
        visits[peer].hasSessionKeys = true;
        // FlatBuffers wants inner tables finished before the outer one is begun, hence hero,
        // player and game in this order.
        const auto hero = fb::CreateCardInst(message, 1, 2);
        const auto player = fb::CreatePlayerDataDirect(message, 7, 0, "Ada", hero);
        const std::vector players = {player};
        const auto game = fb::CreateGameDataDirect(message, fb::CreateRoomData(message, 3), &players);
        Send(peer, message.Finish(fb::CreateNetMultiJoinRoomResponse(message, game, 20)));
        return;
    }
    case NetMultiRejoinRoomRequest:
        Send(peer, message.Finish(fb::CreateNetMultiRejoinRoomResponse(message)));
        return;
    case ClientReadyRequest: {
        Bytes snapshot;
        MatchUpdate().Write(snapshot);
        Send(peer, snapshot, ePacketKind::Snapshot);
        return;
    }
    default: return;
    }
}
