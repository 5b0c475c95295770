#include "engine/core/UniqueFd.hpp"
#include "net/match/MatchTransport.hpp"
#include <arpa/inet.h>
#include <array>
#include <chrono>
#include <cstring>
#include <deque>
#include <doctest/doctest.h>
#include <sys/socket.h>

using Time = std::chrono::steady_clock;

// Stands between a game and a server, on IPv6 or IPv4, and treats their datagrams badly.
class BadRoad {
public:
    BadRoad(int family, uint16_t server)
        : outside(socket(family, SOCK_DGRAM | SOCK_NONBLOCK, 0)), inside(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0)) {
        sockaddr_in6 own{.sin6_family = AF_INET6, .sin6_addr = in6addr_loopback};
        sockaddr_in own4{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        if (family == AF_INET6) bind(outside.Get(), reinterpret_cast<sockaddr*>(&own), sizeof own);
        else bind(outside.Get(), reinterpret_cast<sockaddr*>(&own4), sizeof own4);
        socklen_t size = sizeof own;
        getsockname(outside.Get(), reinterpret_cast<sockaddr*>(&own), &size);
        port = ntohs(own.sin6_port);   // at the same place in both
        own4.sin_port = htons(server);
        connect(inside.Get(), reinterpret_cast<sockaddr*>(&own4), sizeof own4);
    }

    void Step() {
        Take(outside, true);
        Take(inside, false);
        while (!held.empty() && held.front().due <= Time::now()) {
            const Datagram& d = held.front();
            if (d.toServer) send(inside.Get(), d.bytes.data(), d.bytes.size(), 0);
            else sendto(outside.Get(), d.bytes.data(), d.bytes.size(), 0, reinterpret_cast<sockaddr*>(&game), gameSize);
            held.pop_front();
        }
    }

    uint16_t port = 0;
    int lost = 0, damaged = 0;   // one in so many
    std::chrono::milliseconds delay{0};

private:
    struct Datagram {
        Time::time_point due;
        bool toServer;
        Bytes bytes;
    };

    void Take(const UniqueFd& from, bool toServer) {
        std::array<uint8_t, 4096> buffer;
        for (;;) {
            sockaddr_storage sender{};
            socklen_t senderSize = sizeof sender;
            const ssize_t size = recvfrom(from.Get(), buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&sender), &senderSize);
            if (size < 0) return;
            if (toServer) std::memcpy(&game, &sender, gameSize = senderSize);
            if (lost && ++count % lost == 0) continue;
            if (damaged && count % damaged == 1) buffer[size_t(count * 7) % size_t(size)] ^= uint8_t(1 << count % 8);
            held.push_back({Time::now() + delay, toServer, Bytes(buffer.begin(), buffer.begin() + size)});
        }
    }

    UniqueFd outside, inside;
    sockaddr_storage game{};
    socklen_t gameSize = 0;
    std::deque<Datagram> held;
    int count = 0;
};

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
        const auto game = MatchTransport::Connect(c.address, road.port);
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
