#pragma once
#include "engine/core/UniqueFd.hpp"
#include <cstdint>

struct sockaddr_in6;

// ENet speaks IPv4 only. This passes its datagrams on to an IPv6 address: ENet finds an IPv4 port of this machine in
// its place.
class Ipv6Relay {
public:
    Ipv6Relay(const sockaddr_in6& server, uint16_t enetPort);   // throws std::system_error

    uint16_t Port() const { return port; }
    void Outward();   // what ENet has sent
    void Inward();    // what has arrived for it

private:
    UniqueFd inside, outside;
    uint16_t port = 0;
};
