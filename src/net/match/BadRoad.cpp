/*
 * Relays datagrams between a game and a match server and loses, damages, delays or repeats some of
 * them by count. The game talks to the outside socket, the server to the inside one. Step reads
 * both through Take, which puts what survives into one queue with a due time, and then sends on
 * what is due. The faults follow from a running count, not from chance, so the same traffic meets
 * the same ones.
 */
#include "net/match/BadRoad.hpp"
#include "engine/core/Settings.hpp"
#include <array>
#include <cstdio>
#include <cstring>
#include <enet/enet.h>
#include <netinet/in.h>

constexpr size_t NOISE = 3000;   // bytes, more than any datagram of ENet has

BadRoad::BadRoad(int family, uint16_t server)
    : outside(socket(family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      inside(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    sockaddr_in6 ipv6{.sin6_family = AF_INET6, .sin6_addr = in6addr_loopback};
    sockaddr_in ipv4{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* plain = reinterpret_cast<sockaddr*>(&ipv6);
    if (family == AF_INET) std::memcpy(plain, &ipv4, sizeof ipv4);
    socklen_t size = sizeof ipv6;
    // The port is 0 here, so the system picks a free one, which getsockname then reads back.
    bind(outside.Get(), plain, size);
    getsockname(outside.Get(), plain, &size);
    port = ntohs(ipv6.sin6_port);   // at the same place in both
    ipv4.sin_port = htons(server);
    // With a fixed peer, send needs no address, and the socket takes datagrams from this server
    // only.
    connect(inside.Get(), reinterpret_cast<sockaddr*>(&ipv4), sizeof ipv4);
}

std::unique_ptr<BadRoad> BadRoad::FromSettings(uint16_t server) {
    if (Settings::Get("road").empty()) return nullptr;
    auto road = std::make_unique<BadRoad>(AF_INET, server);
    road->followsSetting = true;
    road->ReadSetting();
    return road;
}

void BadRoad::ReadSetting() {
    // Numbers that the setting leaves out stay 0: "20,100" loses and damages, but neither delays
    // nor repeats.
    int delayMs = lost = damaged = repeated = 0;
    std::sscanf(Settings::Get("road").c_str(), "%d,%d,%d,%d", &lost, &damaged, &delayMs, &repeated);
    delay = std::chrono::milliseconds(delayMs);
}

void BadRoad::Step() {
    if (followsSetting) ReadSetting();
    Take(outside, true);
    Take(inside, false);
    // Only the front is looked at, so the order is kept. If the delay is lowered, newer datagrams
    // wait behind older ones.
    while (!held.empty() && held.front().due <= Time::now()) {
        const Datagram& d = held.front();
        if (d.toServer)
            send(inside.Get(), d.bytes.data(), d.bytes.size(), 0);
        else
            sendto(outside.Get(), d.bytes.data(), d.bytes.size(), 0, reinterpret_cast<sockaddr*>(&game),
                   gameSize);
        held.pop_front();
    }
}

// Flips a bit in the seal of the datagram's first packet. The heads around it are left to the checksum of UDP.
static void Damage(std::span<uint8_t> datagram, int bit) {
    // The flag is the top bit of the first two bytes, which come in network order. With it the
    // header has 4 bytes, without it 2.
    const bool hasTime = !datagram.empty() && (datagram[0] << 8 & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME);
    for (size_t at = hasTime ? sizeof(ENetProtocolHeader) : sizeof(enet_uint16); at < datagram.size();) {
        const int command = datagram[at] & ENET_PROTOCOL_COMMAND_MASK;
        if (command == ENET_PROTOCOL_COMMAND_NONE || command >= ENET_PROTOCOL_COMMAND_COUNT) return;
        at += enet_protocol_command_size(enet_uint8(command));
        if (command == ENET_PROTOCOL_COMMAND_SEND_RELIABLE ||
            command == ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE) {
            if (at > datagram.size()) return;
            // A head ends with the length of what follows.
            const size_t end = at + size_t(datagram[at - 2] << 8 | datagram[at - 1]);
            // Length bytes 1 and 4 mean 260 bytes of data, of which the last is changed. A count
            // of 101 flips bit 5, as 101 % 8 is 5.
            if (end <= datagram.size()) datagram[end - 1] ^= uint8_t(1 << bit % 8);
            return;
        }
        const bool isBare =
            command == ENET_PROTOCOL_COMMAND_ACKNOWLEDGE || command == ENET_PROTOCOL_COMMAND_PING;
        // Acknowledgements and pings carry no data, so the next command follows at once. Any other
        // command ends the search and leaves the datagram whole.
        if (!isBare) return;
    }
}

void BadRoad::Take(const UniqueFd& from, bool toServer) {
    std::array<uint8_t, 4096> buffer;
    for (;;) {
        sockaddr_storage sender{};
        socklen_t senderSize = sizeof sender;
        const ssize_t size = recvfrom(from.Get(), buffer.data(), buffer.size(), 0,
                                      reinterpret_cast<sockaddr*>(&sender), &senderSize);
        // The sockets do not block: once nothing is waiting, the call fails and ends the loop.
        if (size < 0) return;
        // Answers go to whoever sent last, so one road serves one game.
        if (toServer) std::memcpy(&game, &sender, gameSize = senderSize);
        ++count;
        // The count covers both directions. With 20, the datagrams 20, 40 and so on vanish, and
        // are neither damaged nor repeated.
        if (lost && count % lost == 0) continue;
        // With 100 this meets the datagrams 1, 101 and 201, so the first one is already damaged.
        if (damaged && count % damaged == 1) Damage(std::span(buffer).first(size_t(size)), count);
        const auto due = Time::now() + delay;
        held.push_back({due, toServer, Bytes(buffer.begin(), buffer.begin() + size)});
        // With 50 this meets the datagrams 2, 52 and 102. The extra ones are due at the same time
        // and follow right behind.
        if (!repeated || count % repeated != 2) continue;
        held.push_back(held.back());
        held.push_back({due, toServer, Bytes(buffer.begin(), buffer.begin() + size / 2)});
        held.push_back({due, toServer, Bytes(NOISE, uint8_t(count))});
    }
}
