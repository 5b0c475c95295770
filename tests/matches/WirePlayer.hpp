#pragma once
#include "account/records/PlayerClientData.hpp"
#include "net/match/MatchPacket.hpp"
#include "net/match/MatchTransport.hpp"
#include "net/match/MatchUpdate.hpp"
#include "net/match/MessageBuilder.hpp"
#include <functional>

// A game without a screen: it looks for a match on that port, plays it and keeps what it was told.
class WirePlayer {
public:
    // What it asks for once the matchmaking server has accepted it.
    using Wish = std::function<ByteView(MessageBuilder& message)>;
    WirePlayer(const PlayerClientData& account, uint16_t port, Wish wish);

    void Run();      // once a frame
    void Rejoin();   // after a lost connection, into the same match
    void Leave() { transport->Disconnect(MatchTransport::SERVER); }

    bool isAccepted = false, isReserved = false, isBack = false;
    int arenaId = -1;
    fb::eGameMode mode{};
    std::string opponent, opponentFacebookId;
    int cardsPlayed = 0, snapshots = 0, brokenSnapshots = 0;
    MatchUpdate update;   // the latest
    std::optional<MatchUpdate::MatchEndData> end;
    bool hasLeft = false;   // the game server has let it go

private:
    void Receive(ByteView packet);
    void Answer(const fb::NetMessageTable& message);
    void Send(ByteView message);
    void UseSessionKeys();
    void Visit(uint16_t port);
    void Play();

    const PlayerClientData& account;
    Wish wish;
    std::unique_ptr<MatchTransport> transport;
    PacketKey readKey, writeKey;
    uint64_t sequence = 1;
    bool isInMatch = false, rejoins = false;
    struct {
        uint64_t matchingId, roomId, handoffId;
        uint16_t port;
    } room{};
    int framesUntilReady = -1;
    Bytes sealed, opened;
};
