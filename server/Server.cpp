/*
 * Runs the server as one loop: RunOnce waits for the sockets, collects what has arrived and
 * answers it. Requests gather in a waiting list that AnswerWaiting empties through Answer, while a
 * developer's words are answered at once unless their address carries a game's number. Without a
 * lockstep round the clock follows real time and each turn of the loop answers. During a round the
 * list is left alone until all games have stepped; then RunStep moves the clock, answers, runs the
 * matches and lets the games go on, in that order.
 */
#include "server/Server.hpp"
#include "content/GameRes.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Random.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "server/accounts/DailyBonuses.hpp"
#include "server/accounts/DeckOperations.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/OtherPlayers.hpp"
#include "server/accounts/ProfileOperations.hpp"
#include "server/accounts/Purchases.hpp"
#include "server/accounts/Quests.hpp"
#include "server/accounts/SeasonOperations.hpp"
#include "server/accounts/StoreOperations.hpp"
#include "server/accounts/TutorialOperations.hpp"
#include "server/matches/MatchServers.hpp"
#include <csignal>
#include <stdexcept>
#include <sys/socket.h>

static const std::string STATIC = "/static", MIRROR = "/mirror",
                         VERSION = std::string("/v") + API_VERSION + '/';
static const std::string DEFINITIONS = "data.tar.gz";
constexpr int SLOW_READER_MS = 2000;   // real time; a game that stopped reading must not hold up the others

// The value of NAME in "NAME=VALUE&...", or 0.
static int64_t NumberIn(const std::string& query, const std::string& name) {
    // The "&" in front lets the first name match like the others, and makes the position found
    // that of the name in the query itself. In "seed=5&games=2", "games" is found at 7, and 7 + 5
    // + 1 = 13 is where the 2 stands.
    const size_t at = ('&' + query).find('&' + name + '=');
    return at == std::string::npos ? 0 : std::atoll(query.c_str() + at + name.size() + 1);
}

static bool Strip(std::string_view& path, std::string_view folder) {
    // The path stays whole when this fails, so that callers can try one folder after another.
    if (!path.starts_with(folder)) return false;
    path.remove_prefix(folder.size());
    return true;
}

// Whoever has one of these can play as that player.
static std::string WithoutSecrets(std::string json) {
    for (const std::string key : {"authToken", "clientWriteKeyEncoded", "serverWriteKeyEncoded", "guid",
                                  "googlePlayId", "gameCenterId"}) {
        const std::string before = '"' + key + "\":\"";
        for (size_t at = json.find(before); at != json.npos; at = json.find(before, at)) {
            at += before.size();
            // Turns "guid":"abc" into "guid":"" and leaves the position at the closing quote, from
            // where the search goes on.
            json.erase(at, json.find('"', at) - at);
        }
    }
    return json;
}

// The same whenever a server is started on that folder: who has joined it once finds it again. The system gives programs
// that ask for any port only higher ones.
static uint16_t PortOf(const std::string& dataFolder) {
    constexpr size_t FIRST = 20000, COUNT = 10000;
    // The canonical path gives "data" and "./data" the same port. A hash that ends in 1234 makes
    // it 21234, and the result stays within 20000 to 29999.
    return uint16_t(FIRST + std::hash<std::string>()(std::filesystem::weakly_canonical(dataFolder)) % COUNT);
}

// Without a log file the lines go to stderr, whose closer does nothing, so the server's end does
// not close it. Without a port the HTTP server is handed the folder's own and then 0, which asks
// the system for any; with port 8080 it is handed 8080 twice.
Server::Server(const ServerOptions& options)
    : isForDevelopers(options.isForDevelopers),
      log(options.logFile.empty() ? stderr : fopen(options.logFile.c_str(), "a"),
          options.logFile.empty() ? [](FILE*) { return 0; } : fclose),
      accounts(std::make_unique<AccountStore>(options.dataFolder)),
      http({options.port ? options.port : PortOf(options.dataFolder), options.port},
           [this](std::string_view line) { WriteLog(line); }),
      files(options.staticFolder), api(clock, *accounts, dev),
      matches(std::make_unique<MatchServers>(
          *accounts, clock, [this](std::string_view line) { WriteLog(line); }, http.Port())),
      gameService(Url(), matches->MatchmakingPorts(), files),
      accountService(*accounts, clock, options.newAccounts), friendService(*accounts, clock, *matches) {
    // FollowCalendar may already write to the log, so a file that did not open has to end the
    // start here.
    if (!log)
        throw std::runtime_error(options.logFile +
                                 " cannot be written. See to its rights, or choose another folder.");
    FollowCalendar();
    gameService.AddTo(api);
    accountService.AddTo(api);
    friendService.AddTo(api);
    accountService.onLogin = [this](PlayerClientData& sent) { friendService.Greet(sent); };
    AddOtherPlayerOperations(api, *accounts, *matches);
    AddChestOperations(api);
    AddDailyBonusOperations(api);
    AddDeckOperations(api);
    AddStoreOperations(api, *accounts);
    AddPurchaseOperations(api, *accounts, clock);
    AddMatchOperations(api, *matches);
    AddSeasonOperations(api);
    AddQuestOperations(api);
    AddTutorialOperations(api);
    AddProfileOperations(api, *accounts, clock);
    AddDeveloperWords();
}

Server::~Server() = default;

// The rules that the games get, too. Dates are written anew when the calendar turns its page, and when the file was built
// again.
void Server::FollowCalendar() {
    const DateTime now{clock.UnixMs()};
    const auto changed = files.ChangedAt(DEFINITIONS);
    // Answer calls this for each request it works on, so the usual case, same file and same page,
    // has to end here.
    if (changed == definitionsChanged && calendar.PageOf(now) == calendarPage) return;
    // Noted before the attempt: a file that cannot be used is not read again for each request, but
    // when it changes or the page turns.
    definitionsChanged = changed;
    try {
        KivDefinition::Texts texts =
            GameRes::ReadDataFromTarGzFile(files.OnDisk(DEFINITIONS), eTextEncoding::Ascii, ".json");
        calendar = Calendar::TakeFrom(texts);
        // The dates go into the texts before these are loaded and packed, so the server and the
        // games go by the same ones. Replace comes last: when loading throws, the games are not
        // handed definitions that the server could not load.
        calendar.WriteDates(texts, now);
        WriteVersionInfo(texts);   // players can say by it which rules they played with
        LoadJSONDefs(texts);
        files.Replace(DEFINITIONS, std::string(AsText(GameRes::Pack(texts, ".json"))));
    } catch (const std::exception& error) {   // perhaps it is only half written yet
        WriteLog((DefManager::initialized ? "The old definitions stay: "
                                          : "No definitions, so nobody can log in: ") +
                 std::string(error.what()));
    }
    // The page is reckoned with the calendar just read, so this cannot move above the reading.
    calendarPage = calendar.PageOf(now);
}

void Server::AddDeveloperWords() {
    dev.Add("received", "OPERATION: its last requests, one a line", [this](const DevControls::Words& words) {
        if (words.size() != 2) return HttpAnswer{.status = 400};
        HttpAnswer answer;
        for (const std::string& body : api.Received(words[1])) answer.body += WithoutSecrets(body) + '\n';
        return answer;
    });
    dev.Add("touch", "FILE: games hear that it has changed", [this](const DevControls::Words& words) {
        if (words.size() != 2) return HttpAnswer{.status = 400};
        files.Touch(words[1]);
        return HttpAnswer{};
    });
    dev.Add("ping", "SERVER MS: how long this matchmaking server, 1 or 2, takes to answer pings",
            [this](const DevControls::Words& words) {
                // A wrong count of words becomes number 0, which the range check below turns away
                // with the other bad numbers.
                const int number = words.size() == 3 ? DevControls::Number(words[1]) : 0;
                if (number < 1 || number > MatchmakingServer::PORTS) return HttpAnswer{.status = 400};
                // Developers count the servers from 1, the code from 0.
                matches->SlowPings(number - 1, DevControls::Number(words[2]));
                return HttpAnswer{};
            });
    dev.Add("next", "JSON: sets up the next match", [this](const DevControls::Words& words) {
        MatchStaging staging;
        DevControls::ReadJson(words, 1, staging);
        matches->StageNext(staging);
        return HttpAnswer{};
    });
    dev.Add("running", "JSON: changes the matches that run", [this](const DevControls::Words& words) {
        MatchChange change;
        DevControls::ReadJson(words, 1, change);
        matches->ChangeRunning(change);
        return HttpAnswer{};
    });
    dev.Add("clock", "SECONDS: moves the server's clock on, and tells the time",
            [this](const DevControls::Words& words) {
                if (words.size() != 2) return HttpAnswer{.status = 400};
                clock.MoveBy(DevControls::Number<int64_t>(words[1]));
                return HttpAnswer{.body = std::to_string(clock.UnixSeconds())};
            });
    // std::_Exit runs no destructors and flushes no streams, so nothing is tidied up on the way
    // out. The log is complete all the same, as WriteLog flushes each line.
    dev.Add("end", ": without a word to anybody, as if the machine had failed",
            [](const DevControls::Words&) -> HttpAnswer { std::_Exit(1); });
    dev.Add("announce", "maintenance|version SECONDS: when it begins, from now on",
            [this](const DevControls::Words& words) {
                if (words.size() != 3 || (words[1] != "maintenance" && words[1] != "version")) {
                    return HttpAnswer{.status = 400};
                }
                // Counted from the server's clock: at 1000, "announce version 60" stores 1060,
                // which Api::Finish then sends with each answer.
                const int64_t start = clock.UnixSeconds() + DevControls::Number<int64_t>(words[2]);
                (words[1] == "version" ? dev.newVersionStart : dev.maintenanceStart) = start;
                return HttpAnswer{};
            });
    dev.Add("account", "ID [JSON]: shows what the game gets of it at login, or changes some of its fields",
            [this](const DevControls::Words& words) {
                if (words.size() < 2) return HttpAnswer{.status = 400};
                const Ptr<Account> account = accounts->Find(DevControls::Number<uint32_t>(words[1]));
                if (!account) return HttpAnswer{.status = 404};
                if (words.size() == 2)
                    return HttpAnswer{.body = WithoutSecrets(Json::Write(account->player))};
                // Reads straight into the live account. Bad JSON throws before a field is changed,
                // and then Save is not reached either.
                DevControls::ReadJson(words, 2, account->player);
                accounts->Save(account);
                return HttpAnswer{};
            });
}

void Server::RunOnce(int waitMs) {
    // In a round the matches move with the steps, so their own deadlines do not shorten the wait.
    WaitAndMove(round.IsOn() ? waitMs : matches->LimitWait(waitMs));
    TakeRequests();
    // If some game has yet to step, neither branch runs: requests stay in the waiting list and the
    // clock stands still.
    if (round.AllHaveStepped()) {
        RunStep();
    } else if (!round.IsOn()) {
        clock.FollowRealTime();
        AnswerWaiting();
        matches->Run();
    }
}

bool Server::WaitAndMove(int waitMs) {
    polled.clear();
    http.Watch(polled);
    round.Watch(polled);
    if (!round.IsOn()) matches->Watch(polled);   // else they have their turn in each step
    // 1500 ms become 1 s and 500,000,000 ns, as the second field must stay below a full second.
    const timespec wait{waitMs / 1000, waitMs % 1000 * 1000000L};
    sigset_t none;
    sigemptyset(&none);   // main holds the signals back everywhere else, so none comes just before the wait
    // The empty mask lets signals in just for the length of the wait. A negative wait has no end.
    // A timeout, a signal and an error all return false, with no socket moved.
    if (ppoll(polled.data(), polled.size(), waitMs < 0 ? nullptr : &wait, &none) <= 0) return false;
    http.Move(polled);
    round.Move(polled);
    return true;
}

// Games on one server may each have a number in their address, ".../1" and ".../2". It tells their requests apart
// where order matters.
static bool StripGameNumber(std::string& path) {
    const size_t end = path.find_first_not_of("0123456789", 1);
    // "/12/dev" becomes "/dev". "/dev" has no digits and "/12" nothing after them, so both stay as
    // they are. The request's target is not touched: it keeps the number, and RunStep sorts by it.
    if (end == std::string::npos || end == 1 || path[end] != '/') return false;
    path.erase(0, end);
    return true;
}

void Server::TakeRequests() {
    for (HttpServer::Arrived& arrived : http.TakeRequests()) {
        // Comes before the comparisons, so that "/1/lockstep" is recognised like "/lockstep".
        const bool isOfOneGame = StripGameNumber(arrived.request.path);
        const std::string& path = arrived.request.path;
        if (!arrived.request.Header("origin").empty()) {
            http.Answer(arrived, {.status = 403});   // a page in some browser, no game and no developer
        } else if (!isForDevelopers && (path == "/lockstep" || path == "/dev")) {
            http.Answer(arrived, {.status = 403, .body = "The server was started without --dev\n"});
        } else if (path == "/lockstep") {
            JoinRound(arrived);
        } else if (path == "/dev" && !isOfOneGame) {
            http.Answer(arrived, AnswerDeveloper(arrived.request));   // at once: a script waits for it
        } else {
            // A "/1/dev" lands here too: it waits its turn among the games' requests, and Answer
            // passes it on to AnswerDeveloper.
            waiting.push_back(std::move(arrived));
        }
    }
}

// An answer may free its connection for a request that came with the last one.
void Server::AnswerWaiting() {
    for (; !waiting.empty(); TakeRequests()) {
        // The list is swapped for an empty one before the work, so what TakeRequests adds
        // afterwards makes up the next pass. It ends when a pass brings nothing new.
        for (const auto& arrived : std::exchange(waiting, {})) Answer(arrived);
    }
}

void Server::JoinRound(const HttpServer::Arrived& arrived) {
    const HttpRequest& request = arrived.request;
    if (request.Header("upgrade") != "lockstep") return http.Answer(arrived, {.status = 400});
    UniqueFd socket = http.TakeOver(arrived);
    constexpr std::string_view WELCOME =
        "HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: lockstep\r\n\r\n";
    // On failure the socket closes with its owner, and the round has not counted the game yet.
    if (!socket || send(socket.Get(), WELCOME.data(), WELCOME.size(), MSG_NOSIGNAL) < 0) return;
    // The first game sets the time and the seed for the whole round; those of later ones are
    // ignored. It has to happen before Join, after which the round is on.
    if (!round.IsOn()) {
        clock.FollowSteps(NumberIn(request.query, "unixMs"));
        Random::shared.Seed(uint32_t(NumberIn(request.query, "seed")));
    }
    round.Join(std::move(socket), int(NumberIn(request.query, "games")));
    WriteLog("a game goes in step with the server");
}

void Server::RunStep() {
    // The games sent this frame's requests before their "step": read them to the last one. Their order on the
    // way is chance, so they are taken in the order of their texts.
    while (WaitAndMove(0)) continue;
    TakeRequests();
    // The target comes first and holds the game's number, so the requests of "/1" come before
    // those of "/2" however they arrived. Equal seeds then meet the same order of requests.
    std::sort(waiting.begin(), waiting.end(), [](auto& a, auto& b) {
        return std::tie(a.request.target, a.request.body) < std::tie(b.request.target, b.request.body);
    });
    // Moved once, before the first answer, so that all answers of a step carry the same time.
    clock.Step();
    AnswerWaiting();
    matches->Run();
    while (http.IsWriting() && WaitAndMove(SLOW_READER_MS)) continue;
    // Reached when nothing is left to write, or when no socket has stirred for 2000 ms.
    http.GiveUpWriting();
    // Last of all, so that the games begin their next frame after the answers to this one were
    // written or given up.
    round.Go();
}

void Server::Answer(const HttpServer::Arrived& arrived) {
    const HttpRequest& request = arrived.request;
    if (request.path == "/dev") return http.Answer(arrived, AnswerDeveloper(request));
    std::string_view rest = request.path;
    const bool isFile = Strip(rest, STATIC + VERSION) || Strip(rest, MIRROR + VERSION);
    // "/version2.php" becomes "version2.php" here. A path with another version keeps it, as in
    // "v0/game/timeSync", and AnswerOperation recognises it by that.
    if (!isFile && !Strip(rest, VERSION)) Strip(rest, "/");   // the version check comes without a version

    const std::string name(rest);
    eFault fault = dev.TakeFault(name);
    // A fault ordered for this very name goes first and spares the count of "*". Files and unknown
    // names do not use up that count either.
    if (fault == eFault::None && api.Has(name)) fault = dev.TakeFault(DevControls::ANY_OPERATION);
    if (fault == eFault::Stall)
        return WriteLog(request.method + ' ' + request.target + " stays without an answer");
    // Before the answer is made, so that it follows the rules and dates of the present page.
    FollowCalendar();
    HttpAnswer answer;
    try {
        answer = isFile ? AnswerFile(name) : AnswerOperation(name, request, fault);
    } catch (const CannotSave& error) {
        answer = {
            .type = "application/json",
            .body = api.Refuse("cannot save",
                               {.error = true, .localizedMessage = true, .message = "ui_server_cannot_save"}),
            .note = error.what()};
    } catch (const std::exception& error) {   // an account or a file that cannot be read
        answer = {.status = 500, .note = error.what()};
    }
    // Comes after the handlers above, so an answer that reports an error is spoiled like a good
    // one.
    dev.Spoil(answer, fault);
    http.Answer(arrived, std::move(answer));
}

HttpAnswer Server::AnswerFile(const std::string& key) {
    auto bytes = files.Read(key);
    if (!bytes) return {.status = 404};
    return {.type = "application/octet-stream", .body = std::move(*bytes)};
}

HttpAnswer Server::AnswerOperation(const std::string& name, const HttpRequest& request, eFault fault) {
    // "version2.php" also begins with "v", but no digit follows, so it passes. The cast is needed
    // because std::isdigit takes no negative values, which a plain char may have.
    if (name.size() > 1 && name[0] == 'v' && std::isdigit(uint8_t(name[1])))   // a game of another version
        return {.type = "application/json",
                .body = api.Refuse("another version",
                                   {.versionMismatch = true, .currentServerVersion = API_VERSION})};
    if (!api.Has(name)) return {.status = 404};
    if (request.method != "POST") return {.status = 405};
    // Without the header the text is empty and the id 0, meaning a first attempt. A repeat is run
    // even under a Refuse fault, so that Api can give the kept answer; Drop declines it
    // regardless, as the cut connection tells the game nothing.
    const int repeatedId = std::atoi(std::string(request.Header("idempotency-key")).c_str());
    // An earlier attempt may have been carried out: then it would be a lie to refuse this one.
    if ((fault == eFault::Refuse && repeatedId == 0) || fault == eFault::Drop)
        return {.type = "application/json", .body = api.Decline(name, request.body)};
    return {.type = "application/json", .body = api.Run(name, request.body, repeatedId)};
}

HttpAnswer Server::AnswerDeveloper(const HttpRequest& request) {
    if (request.method != "POST") return {.status = 405};
    FollowCalendar();
    return dev.Run(request.body);
}

void Server::WriteLog(std::string_view line) {
    // The time of day by the server's clock, which a round or the word "clock" may have moved:
    // 45,296,789 ms give 12:34:56.789.
    const int64_t ms = clock.UnixMs();
    fprintf(log.get(), "%02d:%02d:%02d.%03d %.*s\n", int(ms / 3600000 % 24), int(ms / 60000 % 60),
            int(ms / 1000 % 60), int(ms % 1000), int(line.size()), line.data());
    // Flushed at once, so that the last lines survive a sudden end.
    fflush(log.get());
}
