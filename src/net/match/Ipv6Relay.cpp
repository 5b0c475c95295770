/*
 * Hands UDP datagrams on between ENet at an IPv4 loopback port and an IPv6 server, through two
 * non-blocking sockets. The constructor readies both or throws; afterwards Outward and Inward each
 * empty one socket into the other and return, so they need calling again and again.
 */
#include "net/match/Ipv6Relay.hpp"
#include <array>
#include <cerrno>
#include <netinet/in.h>
#include <sys/socket.h>
#include <system_error>

template <class Address>
static void Try(int (*call)(int, const sockaddr*, socklen_t), const UniqueFd& socket, const Address& address) {
    if (call(socket.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
        throw std::system_error(errno, std::generic_category(), "No way to an IPv6 server");
}

static sockaddr_in OfThisMachine(uint16_t port) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port)};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

Ipv6Relay::Ipv6Relay(const sockaddr_in6& server, uint16_t enetPort)
    : inside(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      outside(socket(AF_INET6, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    // Port 0 lets the system choose a free one; getsockname then reads it back, which has to wait
    // for bind.
    sockaddr_in own = OfThisMachine(0);
    Try(bind, inside, own);
    socklen_t size = sizeof own;
    getsockname(inside.Get(), reinterpret_cast<sockaddr*>(&own), &size);
    port = ntohs(own.sin_port);
    // Connected sockets take datagrams from the one address only.
    Try(connect, inside, OfThisMachine(enetPort));
    Try(connect, outside, server);
}

static void PassOn(const UniqueFd& from, const UniqueFd& to) {
    std::array<char, 4096> datagram;   // ENet's are shorter
    for (;;) {
        const ssize_t size = recv(from.Get(), datagram.data(), datagram.size(), 0);
        // Refused is told once for a datagram sent earlier; others may wait behind it.
        if (size < 0 && errno != ECONNREFUSED && errno != EINTR) return;
        // An empty datagram, size 0, is skipped without ending the loop, and one that cannot be
        // sent is dropped, as UDP allows.
        if (size > 0) send(to.Get(), datagram.data(), size_t(size), MSG_NOSIGNAL);
    }
}

void Ipv6Relay::Outward() { PassOn(inside, outside); }
void Ipv6Relay::Inward() { PassOn(outside, inside); }
