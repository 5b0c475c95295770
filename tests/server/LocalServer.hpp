#pragma once
#include "engine/core/DateTime.hpp"
#include "engine/core/UniqueFd.hpp"
#include "server/Server.hpp"
#include <filesystem>

struct LoadPlayerResponse;

// A plain connection: sends any bytes and reads what comes back.
class RawConnection {
public:
    // A server in this process runs inside `runServer`, while the connection waits.
    explicit RawConnection(const std::string& url, std::function<void()> runServer = nullptr);

    void Send(std::string_view bytes);
    std::string Read();      // one answer with its head, or what came before the server closed or fell silent
    std::string ReadNow();   // only what is here already
    bool HasClosed() const { return closed; }

private:
    bool Receive();
    std::string TakeAnswer();

    std::function<void()> runServer;
    UniqueFd socket;
    std::string received;
    bool closed = false;
};

// The real server inside the test, on a folder of its own. It begins on 2026-01-05, a Monday without news, each time that
// it starts: a test sees the same season, offers and news whatever day it runs on.
class LocalServer {
public:
    static constexpr int64_t BEGIN_UNIX = 1767614400;

    explicit LocalServer(eNewAccount newAccounts = eNewAccount::FinishedPlayer);
    ~LocalServer();
    void Restart();                         // at the same address
    void ChangeAccounts(const char* sql);   // in their file, between an end and a new start

    RawConnection Connect();
    std::string Post(const std::string& path, const std::string& body);   // the body of the answer
    std::string Dev(const std::string& words) { return Post("/dev", words); }
    void MoveClockTo(DateTime time);

    LoadPlayerResponse LogIn(const std::string& guid = "");
    template <class Response> Response Ask(const std::string& operation, const std::string& json) {
        Response response;
        Json::Read(Post("/v1.0.4/" + operation, json), response);
        return response;
    }

    std::filesystem::path folder;
    std::optional<Server> server;

private:
    eNewAccount newAccounts;
    const int64_t secondsAhead;   // of the real time; mostly below 0
};

// A request of a player who has logged in.
template <class Request> Request AskedBy(const auto& player) {
    Request request;
    request.playerId = player.id;
    request.authToken = player.authToken;
    return request;
}

std::string PostRequest(const std::string& path, const std::string& body);
