#include "devtools/BadRoad.hpp"
#include "net/match/MatchTransport.hpp"
#include <algorithm>
#include <cstring>
#include <doctest/doctest.h>

using Time = std::chrono::steady_clock;

TEST_CASE("packets arrive whole and in order over every road") {
    struct Case {
        const char* what;
        int family;
        const char* address;
        int lost, damaged, delayMs;
    };
    const Case cases[] = {
        {"IPv6", AF_INET6, "::1", 0, 0, 0},
        {"datagrams get lost, damaged and late", AF_INET, "127.0.0.1", 20, 13, 10},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const auto server = MatchTransport::Listen("127.0.0.1", 0, 4);
        BadRoad road(c.family, server->Port());
        road.lost = c.lost;
        road.damaged = c.damaged;
        road.delay = std::chrono::milliseconds(c.delayMs);
        const auto game = MatchTransport::Connect(c.address, road.Port());
        REQUIRE(game);
        constexpr uint32_t PACKETS = 200;
        uint32_t sent = 0, arrived = 0;
        bool inOrder = true, isConnected = true;
        const auto end = Time::now() + std::chrono::seconds(30);
        while (arrived < PACKETS && isConnected && Time::now() < end) {
            if (sent < PACKETS && game->IsConnected(MatchTransport::SERVER)) {
                Bytes packet(400, uint8_t(sent));
                std::memcpy(packet.data(), &sent, sizeof sent);
                ++sent;
                game->Send(MatchTransport::SERVER, packet);
            }
            while (const auto event = game->Next()) isConnected &= event->type != eTransportEvent::Disconnect;
            road.Step();
            while (const auto event = server->Next()) {
                isConnected &= event->type != eTransportEvent::Disconnect;
                if (event->type != eTransportEvent::Receive) continue;
                Bytes expected(400, uint8_t(arrived));
                std::memcpy(expected.data(), &arrived, sizeof arrived);
                inOrder &= std::ranges::equal(event->packet, expected);
                ++arrived;
            }
        }
        CHECK(isConnected);
        CHECK(inOrder);
        CHECK(arrived == PACKETS);
    }
}

TEST_CASE("only addresses in figures are connected to") {
    CHECK_FALSE(MatchTransport::Connect("localhost", 5000));
    CHECK_FALSE(MatchTransport::Connect("", 5000));
    CHECK(DetectAddressFamily("::1") == 1);
    CHECK(DetectAddressFamily("10.0.0.1") == 0);
}
