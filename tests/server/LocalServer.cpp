/*
 * Runs a real server in the test's own thread and gives tests a client for it. Nothing happens in
 * the server by itself: it works when RunOnce is called, which a RawConnection does through its
 * callback while it sends and reads. Post opens a connection, sends one request and returns the
 * body, and LogIn, MoveClockTo and the Dev commands are built on that. Files live in a temporary
 * folder that survives a Restart and goes with the LocalServer.
 */
#include "tests/server/LocalServer.hpp"
#include "account/records/LoginRecords.hpp"
#include "engine/core/Files.hpp"
#include <ctime>
#include <doctest/doctest.h>
#include <netinet/in.h>
#include <sqlite3.h>
#include <sys/socket.h>

constexpr int SILENT_ROUNDS = 10;   // of a server in this process, which works in every round
constexpr int SILENT_MS = 5000;     // of another program
constexpr int FALTERING_MS = 50;    // of a long answer, each round

namespace fs = std::filesystem;

RawConnection::RawConnection(const std::string& url, std::function<void()> runServer)
    : runServer(std::move(runServer)), socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    // Only the port is read from the address, after its last colon; the connection goes to this
    // machine whatever host is named.
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(uint16_t(std::stoi(url.substr(url.rfind(':') + 1))))};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    REQUIRE(connect(socket.Get(), reinterpret_cast<sockaddr*>(&address), sizeof address) == 0);
    // The parameter hides the member and has been moved from, so the member must be named through
    // `this`.
    if (this->runServer) this->runServer();
}

void RawConnection::Send(std::string_view bytes) {
    while (!bytes.empty()) {
        // With the server in this thread a blocking send could wait forever for someone to read.
        // It returns with EAGAIN instead, and the round below makes room. MSG_NOSIGNAL keeps a
        // closed connection from ending the test program with SIGPIPE.
        const ssize_t count =
            send(socket.Get(), bytes.data(), bytes.size(), MSG_NOSIGNAL | (runServer ? MSG_DONTWAIT : 0));
        if (count < 0 && errno != EAGAIN) return;   // refused half-way: the answer says why
        if (count > 0) bytes.remove_prefix(size_t(count));
        if (runServer) runServer();
    }
}

std::string RawConnection::Read() {
    for (int silent = 0; silent < (runServer ? SILENT_ROUNDS : SILENT_MS) && !closed; ++silent) {
        // Asked before receiving, as an earlier read may have brought in more than one answer.
        if (std::string answer = TakeAnswer(); !answer.empty()) return answer;
        if (runServer) runServer();
        pollfd event{socket.Get(), POLLIN, 0};
        // The server has just worked, so when nothing has come there is no use in waiting. Once
        // part of an answer is here, each silent round waits up to 50 ms, which makes about half a
        // second before Read gives up.
        const int wait = !runServer ? 1 : received.empty() ? 0 : FALTERING_MS;
        if (poll(&event, 1, wait) > 0 && Receive()) silent = 0;
    }
    // The last bytes may have completed an answer just as the loop ended. Otherwise the unfinished
    // rest is handed over and cleared.
    std::string answer = TakeAnswer();
    return answer.empty() ? std::exchange(received, {}) : answer;
}

std::string RawConnection::ReadNow() {
    while (Receive()) {
    }
    // An incomplete answer stays in `received` for a later call.
    return TakeAnswer();
}

bool RawConnection::Receive() {
    char buffer[64 * 1024];
    const ssize_t count = recv(socket.Get(), buffer, sizeof buffer, MSG_DONTWAIT);
    if (count > 0) received.append(buffer, size_t(count));
    // Zero bytes mean that the other side has ended the connection, and EAGAIN merely that nothing
    // is here yet. Other errors count as closed too.
    closed |= count == 0 || (count < 0 && errno != EAGAIN);
    return count > 0;
}

std::string RawConnection::TakeAnswer() {
    const size_t head = received.find("\r\n\r\n"), length = received.find("Content-Length: ");
    if (head == std::string::npos) return {};
    // A head that ends at 50 with a length of 10 gives 50 + 4 + 10 = 64 bytes. A length found
    // behind the head belongs to a body or to the next answer and is ignored.
    const size_t size = head + 4 + (length < head ? std::stoul(received.substr(length + 16, 20)) : 0);
    if (received.size() < size) return {};
    if (received.size() == size) return std::exchange(received, {});
    const std::string answer = received.substr(0, size);
    received.erase(0, size);
    return answer;
}

static fs::path MakeFolder() {
    // mkdtemp writes the final name over the X's, so the string must be changeable and is read
    // only afterwards.
    std::string name = (fs::temp_directory_path() / "morvane-server-XXXXXX").string();
    REQUIRE(mkdtemp(name.data()));
    fs::create_directories(fs::path(name) / "static/bundles");
    fs::copy_file(Files::ResourceFolder() + "/../server/data.tar.gz", fs::path(name) / "static/data.tar.gz");
    return name;
}

LocalServer::LocalServer(eNewAccount newAccounts)
    : folder(MakeFolder()), newAccounts(newAccounts), secondsAhead(BEGIN_UNIX - std::time(nullptr)) {
    Restart();
}

void LocalServer::Restart() {
    server.reset();
    server.emplace(ServerOptions{.dataFolder = folder / "data",
                                 .staticFolder = folder / "static",
                                 .logFile = folder / "log",
                                 .newAccounts = newAccounts,
                                 .isForDevelopers = true});
    // The offset was fixed at construction and is sent again at each start, because a new server
    // would begin with the real time.
    Dev("clock " + std::to_string(secondsAhead));
}

void LocalServer::ChangeAccounts(const char* sql) {
    // The server has to let go of the database before it is changed from outside.
    server.reset();
    sqlite3* database = nullptr;
    sqlite3_open((folder / "data/accounts.db").c_str(), &database);
    CHECK(sqlite3_exec(database, sql, nullptr, nullptr, nullptr) == SQLITE_OK);
    sqlite3_close(database);
    Restart();
}

LocalServer::~LocalServer() { fs::remove_all(folder); }

RawConnection LocalServer::Connect() {
    // The callback reaches the server through this object, so a connection must not outlive it,
    // yet works on with the new server after a Restart.
    return RawConnection(server->Url(), [this] { server->RunOnce(0); });
}

std::string LocalServer::Post(const std::string& path, const std::string& body) {
    RawConnection connection = Connect();
    connection.Send(PostRequest(path, body));
    const std::string answer = connection.Read();
    return answer.substr(std::min(answer.size(), answer.find("\r\n\r\n") + 4));
}

void LocalServer::MoveClockTo(DateTime time) {
    // Any answer carries the server's time. The clock moves by a difference, which may be
    // negative.
    const int64_t now = Ask<BaseServerResponse>("game/getServers", "{}").serverTime;
    Dev("clock " + std::to_string(time.UnixSeconds() - now));
}

LoadPlayerResponse LocalServer::LogIn(const std::string& guid) {
    EditorLoadPlayerRequest request;
    request.guid = guid;
    request.language = eKivLocLanguage::Japanese;
    return Ask<LoadPlayerResponse>("editor/login", Json::Write(request));
}

std::string PostRequest(const std::string& path, const std::string& body) {
    return "POST " + path + " HTTP/1.1\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
