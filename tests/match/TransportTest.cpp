/*
 * Runs MatchTransport over real loopback sockets, in two tests with a BadRoad between the ends
 * that loses, damages, repeats or delays datagrams. Everything happens in one thread: each loop
 * has to keep calling Next on both ends, and Step on the road where there is one, or nothing
 * moves. Packets carry their own number in the first four bytes, from which the receiving side
 * tells order and gaps. Deadlines end the longer loops if a connection stalls.
 */
#include "engine/core/Cipher.hpp"
#include "net/match/BadRoad.hpp"
#include "net/match/MatchPacket.hpp"
#include "net/match/MatchTransport.hpp"
#include <algorithm>
#include <cstring>
#include <doctest/doctest.h>
#include <enet/enet.h>
#include <netinet/in.h>

using Time = std::chrono::steady_clock;

TEST_CASE("packets arrive in order over every road, and whole or with a broken seal") {
    struct Case {
        std::string_view what;
        int family;
        const char* address;
        int lost, damaged, repeated, delayMs;
    };
    const Case cases[] = {
        {"IPv6", AF_INET6, "::1", 0, 0, 0, 0},
        {"datagrams get lost, damaged, repeated, cut and late", AF_INET, "127.0.0.1", 20, 13, 17, 10},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const auto server = MatchTransport::Listen("127.0.0.1", 0, 4);
        BadRoad road(c.family, server->Port());
        road.lost = c.lost;
        road.damaged = c.damaged;
        road.repeated = c.repeated;
        road.delay = std::chrono::milliseconds(c.delayMs);
        // The client is given the road's port, not the server's, so its traffic has to pass
        // through the road.
        const auto game = MatchTransport::Connect(c.address, road.Port());
        REQUIRE(game);
        constexpr uint32_t PACKETS = 200;
        uint32_t sent = 0, arrived = 0, broken = 0;
        const PacketKey& key = MatchPacket::INITIAL_KEY;
        Bytes buffer;
        bool inOrder = true, isConnected = true;
        const auto end = Time::now() + std::chrono::seconds(30);
        while (arrived < PACKETS && isConnected && Time::now() < end) {
            if (sent < PACKETS && game->IsConnected(MatchTransport::SERVER)) {
                // Number and filling both come from sent, so a packet that is mixed up with
                // another or put together wrongly differs from what the receiver expects. With 200
                // packets no filling byte occurs twice.
                Bytes packet(400, uint8_t(sent));
                std::memcpy(packet.data(), &sent, sizeof sent);
                ++sent;
                game->Send(MatchTransport::SERVER,
                           MatchPacket::Seal(ePacketKind::Message, sent, packet, key, buffer));
            }
            while (const auto event = game->Next()) isConnected &= event->type != eTransportEvent::Disconnect;
            // The connection has to survive a leap of one hour in each turn of the loop.
            enet_time_set(enet_time_get() + 3'600'000);   // as when somebody sets the date
            road.Step();
            while (const auto event = server->Next()) {
                isConnected &= event->type != eTransportEvent::Disconnect;
                if (event->type != eTransportEvent::Receive) continue;
                Bytes expected(400, uint8_t(arrived));
                std::memcpy(expected.data(), &arrived, sizeof arrived);
                try {
                    // An empty result from Open makes value() throw something other than
                    // CipherError, which fails the test. So a damaged packet may come with a
                    // broken seal, but not as something that is no packet.
                    inOrder &= std::ranges::equal(
                        MatchPacket::Open(event->packet, key, buffer).value().payload, expected);
                } catch (const CipherError&) {
                    ++broken;
                }
                // Broken packets count as arrived, too; otherwise each later one would be compared
                // with the wrong number.
                ++arrived;
            }
        }
        CHECK(isConnected);
        CHECK(inOrder);
        // Broken seals must turn up exactly when the road does damage, which also shows that the
        // damage really reached the packets.
        CHECK((broken > 0) == (c.damaged > 0));
        CHECK(arrived == PACKETS);
    }
}

TEST_CASE("a packet that may get lost holds up no later one") {
    const auto server = MatchTransport::Listen("127.0.0.1", 0, 4);
    BadRoad road(AF_INET, server->Port());
    const auto game = MatchTransport::Connect("127.0.0.1", road.Port());
    road.delay = std::chrono::milliseconds(20);
    constexpr uint32_t PACKETS = 100;
    uint32_t sent = 0, arrived = 0, latest = 0;
    auto last = Time::now();
    const auto end = last + std::chrono::seconds(20);
    while (latest < PACKETS && Time::now() < end) {
        while (const auto event = server->Next()) road.lost = 7;   // once the game is there
        // The road loses nothing until the server has seen its first event, so the connection is
        // made undisturbed. After that lost is nonzero and also opens the way for sending.
        if (road.lost && sent < 2 * PACKETS && Time::now() > last + std::chrono::milliseconds(2)) {
            last = Time::now();
            Bytes packet(2000);   // two datagrams
            // Counted up before it is copied, so numbers start at 1 and the first one already
            // exceeds latest, which is 0.
            std::memcpy(packet.data(), &++sent, sizeof sent);
            server->Send(0, packet, true);
        }
        road.Step();
        while (const auto event = game->Next()) {
            if (event->type != eTransportEvent::Receive) continue;
            uint32_t number;
            std::memcpy(&number, event->packet.data(), sizeof number);
            // Gaps are fine, but a packet that comes twice or after a later one fails here.
            CHECK(number > latest);
            latest = number;
            ++arrived;
        }
    }
    CHECK(latest >= PACKETS);
    // At 2 ms or more between packets, a lead of 60 stands for at least 120 ms, six times the
    // delay of the road.
    CHECK(sent < latest + 60);   // they did not wait for the lost ones
    CHECK(arrived > PACKETS / 3);
    // Without a single loss the test would have shown nothing.
    CHECK(arrived < latest);
}

TEST_CASE("strangers hold up nobody") {
    const auto server = MatchTransport::Listen("127.0.0.1", 0, 4);
    const auto game = MatchTransport::Connect("127.0.0.1", server->Port());
    const UniqueFd stranger(socket(AF_INET, SOCK_DGRAM, 0));
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(server->Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    // Ten of these reach the server's port before each of its turns, and the client still has to
    // get its connection within ten turns.
    const Bytes tooLong(9000);
    bool isConnected = false;
    for (int step = 0; step < 10; ++step) {
        for (int i = 0; i < 10; ++i) {
            sendto(stranger.Get(), tooLong.data(), tooLong.size(), 0, reinterpret_cast<sockaddr*>(&address),
                   sizeof address);
        }
        while (game->Next()) isConnected = true;
        // Next is the sole call on the server in this loop, so draining it is what lets the
        // connection come about.
        while (server->Next()) {
        }
    }
    CHECK(isConnected);
}

TEST_CASE("only addresses in figures are connected to") {
    // A host name is refused instead of being looked up, and so is an empty address.
    CHECK_FALSE(MatchTransport::Connect("localhost", 5000));
    CHECK_FALSE(MatchTransport::Connect("", 5000));
    CHECK(DetectConnectionType("::1") == 1);
    CHECK(DetectConnectionType("10.0.0.1") == 0);
}
