#include "devtools/inspector/KNetSocket.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "engine/core/Record.hpp"
#include <arpa/inet.h>
#include <cerrno>

KV_RECORD(KNetSocket, void)
KV_MEMBERS(KNetSocket, KNetIgnore())

Ptr<KNetSocket> KNetSocket::ClientUDP(const std::string& ip, int port) { return Open(ip, port, false); }
Ptr<KNetSocket> KNetSocket::ServerUDP(const std::string& ip, int port) { return Open(ip, port, true); }

Ptr<KNetSocket> KNetSocket::Open(const std::string& ip, int port, bool isServer) {
    const auto made = Ptr<KNetSocket>::Make();
    sockaddr_in& address = made->EndPoint = {.sin_family = AF_INET, .sin_port = htons(uint16_t(port))};
    if (port != uint16_t(port) || inet_pton(AF_INET, ip.c_str(), &address.sin_addr) != 1) {
        made->LastError = "No IPv4 address and port";
        return made;
    }
    UniqueFd opened(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    const int reuse = isServer;
    setsockopt(opened.Get(), SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    const auto attach = isServer ? bind : connect;
    if (made->Outcome(attach(opened.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address)) == 0)
        made->Internal = std::move(opened);
    return made;
}

int KNetSocket::SendTo(ByteView datagram, const sockaddr_in& endPoint) {
    return Outcome(sendto(Internal.Get(), datagram.data(), datagram.size(), 0,
                          reinterpret_cast<const sockaddr*>(&endPoint), sizeof endPoint));
}

ByteView KNetSocket::TickUDP() {
    socklen_t size = sizeof RemotePointUDP;
    const long length = recvfrom(Internal.Get(), Buffer.data(), Buffer.size(), 0,
                                 reinterpret_cast<sockaddr*>(&RemotePointUDP), &size);
    return {Buffer.data(), size_t(std::max(length, 0L))};
}

int KNetSocket::Outcome(long result) {
    const int error = result < 0 ? errno : 0;
    if (error) LastError = std::strerror(error);
    return error;
}
