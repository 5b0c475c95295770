#pragma once
#include "engine/core/Bytes.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/UniqueFd.hpp"
#include <netinet/in.h>
#include <string>

// UDP over IPv4 that never waits and never throws. One that could not be opened says why in LastError, and fails like a
// closed one.
class KNetSocket {
public:
    static constexpr size_t LARGEST_DATAGRAM = 65507;

    static Ptr<KNetSocket> ClientUDP(const std::string& ip,
                                     int port);   // connected: it hears that peer alone
    static Ptr<KNetSocket> ServerUDP(const std::string& ip, int port);   // bound

    // Both answer 0, or the system's error number.
    int Send(ByteView datagram) { return Outcome(send(Internal.Get(), datagram.data(), datagram.size(), 0)); }
    int SendTo(ByteView datagram, const sockaddr_in& endPoint);
    // The next datagram, until the next call; empty when none is waiting. RemotePointUDP is its sender.
    ByteView TickUDP();
    void Close() { Internal = {}; }

    std::string LastError;
    sockaddr_in EndPoint{}, RemotePointUDP{};

private:
    static Ptr<KNetSocket> Open(const std::string& ip, int port, bool isServer);
    int Outcome(long result);

    UniqueFd Internal;
    Bytes Buffer = Bytes(LARGEST_DATAGRAM);
};
