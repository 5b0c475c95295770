#pragma once
#include "engine/core/UniqueFd.hpp"
#include "server/http/HttpParser.hpp"
#include <functional>
#include <memory>
#include <poll.h>
#include <vector>

// HTTP/1.1 for the programs of this machine. It never waits: its owner polls the sockets, takes the requests
// that have arrived and answers each when it likes.
class HttpServer {
public:
    struct Arrived {
        uint64_t connection;
        HttpRequest request;
    };
    using WriteLog = std::function<void(std::string_view line)>;

    // Takes the first of these ports that is free; 0 is any free one. Throws when there is none.
    HttpServer(std::initializer_list<uint16_t> wantedPorts, WriteLog writeLog);
    ~HttpServer();

    uint16_t Port() const { return port; }

    void Watch(std::vector<pollfd>& polled);        // adds the sockets to what the owner waits for
    void Move(const std::vector<pollfd>& polled);   // reads and writes what has become possible
    std::vector<Arrived> TakeRequests() { return std::exchange(arrived, {}); }

    void Answer(const Arrived& to, HttpAnswer answer);   // nothing happens when the sender has gone
    UniqueFd TakeOver(const Arrived& from);              // the connection leaves HTTP; none when it has gone
    bool IsWriting() const;
    void GiveUpWriting();   // to whom the rest of an answer could not be sent yet

private:
    struct Connection;

    void Accept();
    void Receive(Connection& connection);
    void ReadNext(Connection& connection);
    void Send(Connection& connection);
    void Write(Connection& connection, const HttpAnswer& answer, bool withBody);
    Connection* Find(uint64_t id);

    UniqueFd listener;
    uint16_t port = 0;
    uint64_t lastId = 0;
    std::vector<std::unique_ptr<Connection>> connections;   // in the order of their coming
    size_t firstPolled = 0;
    std::vector<Arrived> arrived;
    WriteLog writeLog;
};
