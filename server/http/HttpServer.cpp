/*
 * Serves many connections from one thread, driven by its owner's poll loop. Watch adds the sockets
 * to the list, the owner polls, and Move reads, writes or accepts according to the events. A
 * complete request goes to arrived, and its connection waits until Answer or TakeOver names it by
 * id. Each connection handles one request at a time: further ones stay in its parser until the
 * answer is sent, which keeps the answers in order. Connections that end are only marked Gone and
 * are removed in the next Watch.
 */
#include "server/http/HttpServer.hpp"
#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <stdexcept>
#include <sys/socket.h>

constexpr size_t MAX_CONNECTIONS = 200;
constexpr size_t READ_SIZE = 64 * 1024;

struct HttpServer::Connection {
    // Leaving: everything is sent; what still comes is dropped until the other side closes, because closing
    // first would throw away answers it has not read yet.
    enum class eState { Reading, Waiting, Writing, Leaving, Gone };

    uint64_t id = 0;
    uint64_t lastUse = 0;
    UniqueFd socket;
    eState state = eState::Reading;
    bool staysOpen = true;
    HttpParser parser;
    std::string out;
    size_t sent = 0;
};

static short WantedEvents(const auto& connection) {
    using eState = decltype(connection.state);
    switch (connection.state) {
    // Bytes that come now are not read before the answer is out. Asking for POLLIN would make
    // every poll return at once because of them, so only the other side's closing is watched.
    case eState::Waiting: return POLLRDHUP;
    case eState::Writing: return POLLOUT;
    default: return POLLIN;
    }
}

HttpServer::HttpServer(std::initializer_list<uint16_t> wantedPorts, WriteLog writeLog)
    : listener(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      writeLog(std::move(writeLog)) {
    const int on = 1;
    // Lets the port be bound again while old connections of an earlier run still linger in the
    // system.
    setsockopt(listener.Get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{.sin_family = AF_INET};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    const auto isFree = [&](uint16_t wanted) {
        address.sin_port = htons(wanted);
        return bind(listener.Get(), plain, size) == 0;
    };
    // isFree binds as it tests, and none_of stops at the first success, so the listener keeps the
    // first free port. getsockname then tells which one the system chose for port 0.
    if (std::ranges::none_of(wantedPorts, isFree) || listen(listener.Get(), 64) != 0 ||
        getsockname(listener.Get(), plain, &size) != 0) {
        throw std::runtime_error("Cannot listen on port " + std::to_string(ntohs(address.sin_port)) + ": " +
                                 strerror(errno));
    }
    port = ntohs(address.sin_port);
}

// Stands here because the vector's destructor needs the whole Connection, which the header only
// declares.
HttpServer::~HttpServer() = default;

void HttpServer::Watch(std::vector<pollfd>& polled) {
    // Removal happens before the sockets are listed, so that Move finds the events in the order of
    // the connections. Nothing may add or remove connections between the two calls.
    std::erase_if(connections, [](auto& c) { return c->state == Connection::eState::Gone; });
    firstPolled = polled.size();
    polled.push_back({listener.Get(), POLLIN, 0});
    for (const auto& c : connections) polled.push_back({c->socket.Get(), WantedEvents(*c), 0});
}

void HttpServer::Move(const std::vector<pollfd>& polled) {
    const pollfd* event = &polled[firstPolled];
    const bool someoneNew = event->revents != 0;
    for (const auto& c : connections) {
        // The event moves on for every connection, also for those with nothing to do; otherwise
        // all later ones would get their neighbour's events.
        if ((++event)->revents == 0) continue;
        switch (c->state) {
        case Connection::eState::Reading:
        case Connection::eState::Leaving: Receive(*c); break;
        case Connection::eState::Writing: Send(*c); break;
        // Only the closing was asked for, and errors are reported unasked, so whatever comes here
        // means that nobody waits for the answer.
        case Connection::eState::Waiting: c->state = Connection::eState::Gone; break;
        case Connection::eState::Gone: break;
        }
    }
    // Comes last because it changes the vector that the loop walks in step with the events.
    if (someoneNew) Accept();
}

void HttpServer::Accept() {
    for (;;) {
        UniqueFd socket(accept4(listener.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
        // Usually nobody is left to accept. When the process has run out of descriptors, an old
        // connection is closed below and the accept is tried again; returning would leave the
        // listener ready and the poll loop spinning.
        if (!socket && errno != EMFILE) return;
        if (!socket || connections.size() >= MAX_CONNECTIONS) {
            if (connections.empty()) return;
            // The one with the oldest use goes, even if it waits for an answer; Answer then finds
            // nobody.
            connections.erase(std::min_element(connections.begin(), connections.end(),
                                               [](auto& a, auto& b) { return a->lastUse < b->lastUse; }));
            if (!socket) continue;
        }
        const int on = 1;
        setsockopt(socket.Get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        auto connection = std::make_unique<Connection>();
        // Ids and uses come from one counter, so a newcomer counts as the most recently used. Ids
        // are not given twice, which keeps a late answer from reaching another connection.
        connection->id = connection->lastUse = ++lastId;
        connection->socket = std::move(socket);
        connections.push_back(std::move(connection));
    }
}

void HttpServer::Receive(Connection& connection) {
    static char buffer[READ_SIZE];
    const ssize_t count = recv(connection.socket.Get(), buffer, sizeof buffer, 0);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    // Zero bytes mean that the other side has closed. In the state Leaving this is the expected
    // end, and bytes that came before it are dropped.
    if (count <= 0) {
        connection.state = Connection::eState::Gone;
    } else if (connection.state == Connection::eState::Reading) {
        connection.parser.Add({buffer, size_t(count)});
        ReadNext(connection);
    }
}

void HttpServer::ReadNext(Connection& connection) {
    HttpRequest request;
    switch (connection.parser.Next(request)) {
    case eHttpRead::NeedsMore:
        // The wish is taken once, so the client gets a single leave to send its body however many
        // pieces that comes in.
        if (connection.parser.TakeWishToContinue()) {
            constexpr std::string_view CONTINUE = "HTTP/1.1 100 Continue\r\n\r\n";
            // MSG_NOSIGNAL turns writing to a closed connection into an error instead of a signal
            // that ends the process.
            send(connection.socket.Get(), CONTINUE.data(), CONTINUE.size(), MSG_NOSIGNAL);
        }
        break;

    case eHttpRead::Complete:
        connection.lastUse = ++lastId;
        connection.staysOpen = request.keepAlive;
        connection.state = Connection::eState::Waiting;
        arrived.push_back({connection.id, std::move(request)});
        break;

    case eHttpRead::Refused:
        writeLog("unreadable request " + std::to_string(connection.parser.RefusedWith()));
        connection.staysOpen = false;
        Write(connection, {.status = connection.parser.RefusedWith()}, true);
        break;
    }
}

void HttpServer::Answer(const Arrived& to, HttpAnswer answer) {
    const HttpRequest& request = to.request;
    if (answer.status >= 400 && answer.body.empty()) answer.body = StatusText(answer.status);

    writeLog(request.method + ' ' + request.target + ' ' + std::to_string(answer.status) + ' ' +
             std::to_string(answer.body.size()) + " bytes" + (answer.note.empty() ? "" : ", ") + answer.note);
    if (Connection* connection = Find(to.connection)) Write(*connection, answer, request.method != "HEAD");
}

void HttpServer::Write(Connection& connection, const HttpAnswer& answer, bool withBody) {
    // Has to be settled before the head is built, which tells the client whether the connection
    // closes.
    connection.staysOpen &= !answer.cut;
    connection.out = std::string("HTTP/1.1 ") + std::to_string(answer.status) + ' ' +
                     StatusText(answer.status) + "\r\nContent-Type: " + answer.type +
                     "\r\nContent-Length: " + std::to_string(answer.body.size()) +
                     (connection.staysOpen ? "\r\n\r\n" : "\r\nConnection: close\r\n\r\n");
    // Content-Length names the full body in either case: a HEAD request gets none of it, and a cut
    // body of 100 bytes sends 50, so that the client notices the loss.
    if (withBody)
        connection.out.append(answer.body, 0, answer.cut ? answer.body.size() / 2 : std::string::npos);
    connection.sent = 0;
    connection.state = Connection::eState::Writing;
    Send(connection);
}

void HttpServer::Send(Connection& connection) {
    while (connection.sent < connection.out.size()) {
        const ssize_t count = send(connection.socket.Get(), connection.out.data() + connection.sent,
                                   connection.out.size() - connection.sent, MSG_NOSIGNAL);
        // The socket takes no more for now; sent remembers the place, and Move calls again when
        // there is room.
        if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
        if (count < 0) {
            connection.state = Connection::eState::Gone;
            return;
        }
        connection.sent += size_t(count);
    }
    connection.out = {};
    if (connection.staysOpen) {
        connection.state = Connection::eState::Reading;
        // Those bytes are out of the socket already, so no poll would report them. The nesting
        // ends soon, as a complete request waits for its answer and a refused one does not stay
        // open.
        ReadNext(connection);   // the next request may have come with the last one
    } else {
        connection.state = Connection::eState::Leaving;
        shutdown(connection.socket.Get(), SHUT_WR);
    }
}

UniqueFd HttpServer::TakeOver(const Arrived& from) {
    Connection* connection = Find(from.connection);
    if (!connection) return {};
    // The emptied entry stays until Watch removes it, so the socket is not polled here any more.
    connection->state = Connection::eState::Gone;
    return std::move(connection->socket);
}

bool HttpServer::IsWriting() const {
    return std::any_of(connections.begin(), connections.end(),
                       [](auto& c) { return c->state == Connection::eState::Writing; });
}

void HttpServer::GiveUpWriting() {
    std::erase_if(connections, [](auto& c) { return c->state == Connection::eState::Writing; });
}

HttpServer::Connection* HttpServer::Find(uint64_t id) {
    const auto found = std::find_if(connections.begin(), connections.end(), [id](auto& c) {
        // Only a waiting connection counts, so an answer cannot overwrite another one that is
        // still being sent.
        return c->id == id && c->state == Connection::eState::Waiting;
    });
    return found == connections.end() ? nullptr : found->get();
}
