#include "engine/core/LockStep.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Random.hpp"
#include <cerrno>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

constexpr int READ_PAUSE_MS = 1;   // between two looks at the transfers while the server is busy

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
                             "&seed=" + std::to_string(Random::shared.Next()) +
                             " HTTP/1.1\r\nConnection: Upgrade\r\nUpgrade: lockstep\r\n\r\n";
    char welcome[256] = "";
    if (!socket || send(socket.Get(), join.data(), join.size(), MSG_NOSIGNAL) < 0 ||
        recv(socket.Get(), welcome, sizeof welcome - 1, 0) <= 0 || !strstr(welcome, " 101 ")) {
        socket = {};
        const char* body = strstr(welcome, "\r\n\r\n");   // where it refuses, the reason
        Log::Error("No server to go in step with at " + serverUrl +
                   (body ? std::string(": ") + (body + 4) : ""));
    }
}

void LockStep::EndFrame(const MoveTransfers& moveTransfers) {
    if (!socket) return;
    // A request that is under way only after "step" would belong to this frame or to the next one, by chance.
    while (!moveTransfers()) continue;
    send(socket.Get(), "step\n", 5, MSG_NOSIGNAL);   // an error shows when the answer is read
    while (!HasGo()) moveTransfers();
    moveTransfers();
}

bool LockStep::HasGo() {
    pollfd event{socket.Get(), POLLIN, 0};
    if (poll(&event, 1, READ_PAUSE_MS) <= 0) return false;
    char word[8];   // "go"
    const ssize_t count = recv(socket.Get(), word, sizeof word, 0);
    if (count > 0) return true;
    if (count < 0 && errno == EINTR) return false;
    socket = {};
    Log::Warning("The server has gone: the game runs on without it");
    return true;
}
