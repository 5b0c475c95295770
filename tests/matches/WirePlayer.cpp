/*
 * Plays the client's part of the match protocol over a real connection to this machine. It visits
 * two servers in turn: the first accepts it, hears its wish and reserves a room, and the second
 * runs the match in that room. Run takes the transport's events and hands packets to Receive,
 * which keeps snapshots and passes messages on to Answer. Each visit starts with the initial key
 * and changes to the account's session keys at a fixed point of the handshake, so the order of
 * sending and changing keys matters.
 */
#include "tests/matches/WirePlayer.hpp"
#include "engine/core/Cipher.hpp"

constexpr const char* SERVER = "127.0.0.1";

// The account is held by reference and has to outlive this player.
WirePlayer::WirePlayer(const PlayerClientData& account, uint16_t port, Wish wish)
    : account(account), wish(std::move(wish)) {
    Visit(port);
}

// The new transport takes the place of the old one. Keys and packet numbers belong to a
// connection, so they start again with it.
void WirePlayer::Visit(uint16_t port) {
    transport = MatchTransport::Connect(SERVER, port);
    readKey = writeKey = MatchPacket::INITIAL_KEY;
    sequence = 1;
}

void WirePlayer::Rejoin() {
    // Set before the visit, so that Run meets the new connection with the rejoin request. The room
    // must be known from an earlier reservation.
    rejoins = true;
    Visit(room.port);
}

void WirePlayer::UseSessionKeys() {
    // The account names the keys by who writes with them: the client's is for sending, the
    // server's for reading. The decoded bytes have to fit into a PacketKey, as the copy goes by
    // their length.
    const Bytes write = Cipher::FromBase64(account.clientWriteKeyEncoded),
                read = Cipher::FromBase64(account.serverWriteKeyEncoded);
    std::copy(write.begin(), write.end(), writeKey.begin());
    std::copy(read.begin(), read.end(), readKey.begin());
}

void WirePlayer::Send(ByteView message) {
    transport->Send(MatchTransport::SERVER,
                    MatchPacket::Seal(ePacketKind::Message, sequence++, message, writeKey, sealed));
}

void WirePlayer::Run() {
    // Tested anew each round, since an event can replace the transport or drop it.
    while (transport) {
        const auto event = transport->Next();
        if (!event) break;
        if (event->type == eTransportEvent::Connect && rejoins) {
            MessageBuilder message;
            Send(message.Finish(
                fb::CreateNetMultiRejoinRoomRequest(message, room.matchingId, room.roomId, room.handoffId)));
        } else if (event->type == eTransportEvent::Connect) {
            // Sent as it is, without Seal, unlike the messages that go through Send.
            transport->Send(MatchTransport::SERVER, MatchPacket::ConnectionRequest(UINT32_MAX));
        } else if (event->type == eTransportEvent::Receive) {
            Receive(event->packet);
        } else if (isReserved && !isInMatch) {
            // The first server has let the player go after the reservation, which is the sign to
            // move on to the room. With isInMatch set, the next such event means the end.
            isInMatch = true;
            Visit(room.port);
        } else {
            hasLeft = true;
            transport.reset();
        }
    }
    // -1 means that nothing is waited for. The countdown sends at 0 and falls to -1 in the same
    // check, so the request goes out once.
    if (transport && framesUntilReady >= 0 && framesUntilReady-- == 0) {
        MessageBuilder message;
        Send(message.Finish(fb::CreateClientReadyRequest(message)));
    }
}

void WirePlayer::Receive(ByteView packet) {
    const auto received = MatchPacket::Open(packet, readKey, opened);
    if (received->kind == ePacketKind::Snapshot) {
        ++snapshots;
        if (!update.Read(received->payload)) ++brokenSnapshots;
        // Keeps the first end data, as later snapshots write over update.
        if (update.matchEndData && !end) end = update.matchEndData;
        // Acts on every tenth snapshot only, for instance the 10th and the 20th.
        if (snapshots % 10 == 0) Play();
        return;
    }
    const Bytes payload(received->payload.begin(), received->payload.end());   // the answer reuses the buffer
    // A payload that cannot be read is passed over, and of a readable one only the first table is
    // answered.
    if (const auto* message = ReadNetMessage(payload)) Answer(*message->Message()->Get(0));
}

void WirePlayer::Answer(const fb::NetMessageTable& table) {
    MessageBuilder message;
    using enum fb::NetMessageType;
    switch (table.Data_type()) {
    case NetMatchChallengeRequest:
        // Both servers send this challenge. The one of the match gets an empty answer and the keys
        // stay, because there they change only after the join request.
        if (isInMatch) return Send(message.Finish(fb::CreateNetMatchChallengeResponse(message)));
        Send(message.Finish(fb::CreateNetMatchChallengeResponse(message, account.id,
                                                                message.CreateString(account.authToken))));
        // The change comes after sending: the answer with id and token still goes out under the
        // initial key.
        return UseSessionKeys();
    case NetMatchConnectionAccepted:
        isAccepted = true;
        if (!isInMatch) return Send(wish(message));
        Send(message.Finish(fb::CreateNetMultiJoinRoomRequest(message, room.matchingId, room.roomId,
                                                              room.handoffId, 1, true)));
        return UseSessionKeys();
    case NetMatchJoinReservedRoomRequest: {
        const auto& reserved = *table.Data_as_NetMatchJoinReservedRoomRequest();
        room = {reserved.MatchingId(), reserved.RoomId(), reserved.HandoffId(), reserved.ServerPort()};
        isReserved = true;
        Send(message.Finish(NetMatchJoinReservedRoomResponse));
        // The disconnection that follows reaches Run as an event, and there leads to the visit to
        // the reserved room.
        return transport->Disconnect(MatchTransport::SERVER);
    }
    case NetMultiJoinRoomResponse: {
        const auto& game = *table.Data_as_NetMultiJoinRoomResponse()->GameData();
        arenaId = game.RoomData()->ArenaId();
        mode = game.RoomData()->GameMode();
        for (const auto* player : *game.PlayerData()) {
            // Skips the player's own entry, so what remains is the opponent.
            if (player->Id() == account.id) continue;
            opponent = player->Name()->str();
            // The id may be absent from the message; GetString then gives an empty string.
            opponentFacebookId = flatbuffers::GetString(player->FacebookId());
        }
        framesUntilReady = 240;   // the versus presentation
        return;
    }
    case NetMatchChallengerDisconnected: return Send(message.Finish(NetMatchChallengerDisconnectedResponse));
    case NetMultiRejoinRoomResponse: isBack = true; return;
    case SummonTeamFighterResponse: ++cardsPlayed; return;
    default: return;
    }
}

// Any card that it has the mana for, and the hero towards the other side.
void WirePlayer::Play() {
    // Outside of these two states input is not sent, though snapshots go on being counted.
    if (update.gameState != eGameState::Match && update.gameState != eGameState::Overtime) return;
    for (const auto& player : update.playerInfos) {
        if (player.playerId != account.id) continue;
        MessageBuilder walk;
        const fb::vec2 place(player.teamId == 0 ? -2 : 2, 0);
        Send(walk.Finish(fb::CreateGameInput(walk, fb::eGameInputType::Click, 0, 0, &place)));
        for (size_t slot = 0; slot < player.tfSpawnData.size(); ++slot) {
            if (!player.tfSpawnData[slot].canUse) continue;
            MessageBuilder card;
            // Returns after the first usable slot, so one call plays one card at most, at the same
            // place that the hero is sent to.
            return Send(
                card.Finish(fb::CreateGameInput(card, fb::eGameInputType::UseCard, int(slot), 0, &place)));
        }
    }
}
