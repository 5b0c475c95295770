#pragma once
#include "definitions/Calendar.hpp"
#include "server/Api.hpp"
#include "server/DevControls.hpp"
#include "server/GameService.hpp"
#include "server/LockStepRound.hpp"
#include "server/ServerClock.hpp"
#include "server/StaticFiles.hpp"
#include "server/accounts/AccountService.hpp"
#include "server/accounts/FriendService.hpp"
#include "server/http/HttpServer.hpp"
#include <cstdio>

class MatchServers;

struct ServerOptions {
    uint16_t port = 0;          // 0 is the data folder's own, or a free one while that is taken
    std::string dataFolder;     // the store of accounts
    std::string staticFolder;   // what games download
    std::string logFile;        // empty: standard error
    eNewAccount newAccounts = eNewAccount::NewPlayer;
    bool isForDevelopers = false;   // answers /dev and /lockstep
};

// All servers of the game in one program, for the games of this machine. One thread, and nothing waits but RunOnce.
class Server {
public:
    explicit Server(const ServerOptions& options);
    ~Server();

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(http.Port()); }

    // Waits for something to happen and does it. A signal ends the wait too; -1 waits without a limit.
    void RunOnce(int waitMs);

private:
    void FollowCalendar();
    void AddDeveloperWords();
    bool WaitAndMove(int waitMs);   // whether anything happened
    void TakeRequests();
    void AnswerWaiting();
    void RunStep();
    void Answer(const HttpServer::Arrived& arrived);
    HttpAnswer AnswerOperation(const std::string& name, const HttpRequest& request, eFault fault);
    HttpAnswer AnswerFile(const std::string& key);
    HttpAnswer AnswerDeveloper(const HttpRequest& request);
    void JoinRound(const HttpServer::Arrived& arrived);
    void WriteLog(std::string_view line);

    const bool isForDevelopers;
    std::unique_ptr<FILE, int (*)(FILE*)> log;
    ServerClock clock;
    // Before the port is chosen: it waits for the last server of its folder, which frees that.
    std::unique_ptr<AccountStore> accounts;
    HttpServer http;
    LockStepRound round;
    StaticFiles files;
    Calendar calendar;
    int calendarPage = 0;   // of the definitions that are handed out
    std::optional<std::filesystem::file_time_type> definitionsChanged;
    DevControls dev;
    Api api;
    std::unique_ptr<MatchServers> matches;
    GameService gameService;
    AccountService accountService;
    FriendService friendService;
    std::vector<pollfd> polled;
    std::vector<HttpServer::Arrived> waiting;   // for an answer
};
