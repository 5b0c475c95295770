#include "engine/core/LockStep.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/WebRequest.hpp"
#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

// "http://127.0.0.1:8080" to a connected socket, or none.
static UniqueFd ConnectTo(const std::string& url) {
    const size_t host = url.find("//") + 2, colon = url.find(':', host);
    if (colon == std::string::npos) return {};
    const addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* address = nullptr;
    const std::string port = url.substr(colon + 1, url.find('/', colon) - colon - 1);
    if (getaddrinfo(url.substr(host, colon - host).c_str(), port.c_str(), &wanted, &address) != 0) return {};
    UniqueFd socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    const bool connected = connect(socket.Get(), address->ai_addr, address->ai_addrlen) == 0;
    freeaddrinfo(address);
    if (!connected) return {};
    const int on = 1;
    setsockopt(socket.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    return socket;
}

LockStep::LockStep(const std::string& serverUrl, int gamesInAll, int64_t unixMs)
    : socket(ConnectTo(serverUrl)) {
    const std::string join = "GET /lockstep?games=" + std::to_string(gamesInAll) +
                             "&unixMs=" + std::to_string(unixMs) +
                             " HTTP/1.1\r\nConnection: Upgrade\r\nUpgrade: lockstep\r\n\r\n";
    char welcome[256] = "";
    if (!socket || send(socket.Get(), join.data(), join.size(), MSG_NOSIGNAL) < 0 ||
        recv(socket.Get(), welcome, sizeof welcome - 1, 0) <= 0 || !strstr(welcome, " 101 ")) {
        socket = {};
        Log::Error("No server to go in step with at " + serverUrl);
    }
}

void LockStep::EndFrame() {
    if (!socket) return;
    // A request that is still under way after "step" would belong to this frame or to the next one, by chance.
    WebRequest::FinishSending();
    send(socket.Get(), "step\n", 5, MSG_NOSIGNAL);   // an error shows when the answer is read
    while (!WebRequest::Wait(1000, socket.Get())) {
    }
    char word[8];   // "go"
    if (recv(socket.Get(), word, sizeof word, 0) > 0) return;
    socket = {};
    Log::Warning("The server has gone: the game runs on without it");
}
