/*
 * Runs web requests against a small server on the loopback address, which answers from a thread of
 * its own with prepared bytes, broken ones included. A frame moves the clock and then delivers
 * results; until then the state of a request stays as it was. Time limits are measured on the
 * fixed clock of the frames, so limits of 15 or 40 s pass quickly when a frame does not wait for
 * the network.
 */
#include "engine/core/WebRequest.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/UniqueFd.hpp"
#include <doctest/doctest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>

namespace {

// Answers the first line of a request with the bytes set for it, exactly, and then closes or falls silent.
class Peer {
public:
    enum class eThen { Close, Stall };
    struct Answer {
        std::string bytes;
        eThen then = eThen::Close;
    };

    explicit Peer(std::map<std::string, Answer> answers) : answers(std::move(answers)) {
        // The port is left at 0, so the system picks a free one, and getsockname reads it back for
        // the url. The socket listens before the thread starts, so a request may follow the
        // constructor at once.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        listener = UniqueFd(socket(AF_INET, SOCK_STREAM, 0));
        REQUIRE(bind(listener.Get(), reinterpret_cast<sockaddr*>(&address), size) == 0);
        REQUIRE(listen(listener.Get(), 16) == 0);
        getsockname(listener.Get(), reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] { Serve(); });
    }
    ~Peer() {
        // Shutting the socket down wakes the thread from accept; it finds no connection and
        // returns, and join can end.
        shutdown(listener.Get(), SHUT_RDWR);
        thread.join();
    }

    std::string url;
    std::string lastRequest;   // read it when the answer has come

private:
    void Serve() {
        // Connections that fall silent are kept here, since closing them would tell the client
        // that the answer is over.
        std::vector<UniqueFd> stalled;
        while (true) {
            UniqueFd connection(accept(listener.Get(), nullptr, nullptr));
            if (!connection) return;
            std::string request(100'000, '\0');
            // recv gives -1 on failure; raised to 0 it makes an empty request instead of a huge
            // size.
            request.resize(
                size_t(std::max<ssize_t>(recv(connection.Get(), request.data(), request.size(), 0), 0)));
            // "GET /x HTTP/1.1" is looked up as "GET /x". An unknown line adds an empty answer,
            // and the connection closes without a byte.
            const Answer& answer = answers[request.substr(0, request.find(" HTTP"))];
            lastRequest = std::move(request);
            for (size_t sent = 0; sent < answer.bytes.size();) {
                // send may take part of the bytes, as with the body of 3,000,000, so the rest
                // follows in further rounds. MSG_NOSIGNAL keeps a client that has hung up from
                // ending the process with SIGPIPE.
                const ssize_t count =
                    send(connection.Get(), &answer.bytes[sent], answer.bytes.size() - sent, MSG_NOSIGNAL);
                if (count <= 0) break;
                sent += size_t(count);
            }
            if (answer.then == eThen::Stall) stalled.push_back(std::move(connection));
        }
    }

    std::map<std::string, Answer> answers;
    UniqueFd listener;
    std::thread thread;
};

}   // namespace

static void RunFrame() {
    Clock::BeginFrame();
    WebRequest::Deliver();
}

// Frames until the request is done; gives their number.
static int Await(const WebRequest& request, int waitMs = 10) {
    int frames = 0;
    // The limit turns a request that does not end into a failed check instead of a hanging test.
    for (; !request.IsDone() && frames < 10'000; ++frames) {
        WebRequest::Wait(waitMs);
        RunFrame();
    }
    return frames;
}

TEST_CASE("a request carries the given headers and no others") {
    Clock::UseFixedStep(0);
    Peer peer({{"POST /x", {"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}"}},
               {"GET /x", {"HTTP/1.1 302 Found\r\nLocation: /y\r\nContent-Length: 0\r\n\r\n"}},
               {"GET /y", {"HTTP/1.1 200 OK\r\n\r\nuntil it closes"}}});
    const std::string host = "Host: " + peer.url.substr(7) + "\r\n";

    const WebRequest post =
        WebRequest::Post(peer.url + "/x", {'{', '1', '}'}, {"Content-Type: application/json"});
    Await(post);
    CHECK(post.Error() == "");
    CHECK(AsText(post.Body()) == "{}");
    // The whole request is compared, so one more header, such as a user agent, would fail here.
    CHECK(peer.lastRequest ==
          "POST /x HTTP/1.1\r\n" + host + "Content-Type: application/json\r\nContent-Length: 3\r\n\r\n{1}");

    const WebRequest get = WebRequest::Get(peer.url + "/x");
    Await(get);
    CHECK(AsText(get.Body()) == "until it closes");
    // The redirect was followed within the same request, and /y, which has no length, ended with
    // its connection.
    CHECK(peer.lastRequest == "GET /y HTTP/1.1\r\n" + host + "\r\n");
}

TEST_CASE("every request ends, whatever the server does") {
    Clock::UseFixedStep(0);
    using enum Peer::eThen;
    const std::string large(3'000'000, 'x');
    const std::string head = "HTTP/1.1 200 OK\r\nContent-Length: 3000000\r\n\r\n";
    Peer peer({{"GET /large", {head + large}},
               {"GET /missing", {"HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone"}},
               {"GET /broken", {"HTTP/1.1 500 Oops\r\nContent-Length: 0\r\n\r\n"}},
               {"GET /cut", {head + "xxx"}},
               {"GET /garbage", {"\x01\x02 what?\r\n\r\n"}},
               {"GET /nothing", {""}},
               {"GET /silent", {"", Stall}},
               {"GET /stalled", {head + "xxx", Stall}}});
    struct Case {
        std::string path;
        bool networkError;
        int status;
        size_t body;
    };
    // An answer that breaks off gives neither status nor body: /cut had sent a status of 200 and 3
    // of 3,000,000 bytes.
    const Case cases[] = {
        {"/large", false, 200, large.size()},
        {"/missing", false, 404, 4},
        {"/broken", false, 500, 0},
        {"/cut", true, 0, 0},
        {"/garbage", true, 0, 0},
        {"/nothing", true, 0, 0},
        {"/silent", true, 0, 0},
        {"/stalled", true, 0, 0},
    };
    for (const Case& c : cases) {
        INFO(c.path);
        const WebRequest request = WebRequest::Get(peer.url + c.path);
        while (!WebRequest::Move()) std::this_thread::yield();
        const bool stalls = c.path.starts_with("/s");
        // The first bytes arrive in real time. Were the clock to run ahead before that, this case
        // would be the same as /silent.
        while (c.path == "/stalled" && request.Progress() == 0) {   // its first bytes
            WebRequest::Wait(10);
            RunFrame();
        }
        const int frames = Await(request, stalls ? 0 : 10);
        INFO(request.Error());
        CHECK(request.IsNetworkError() == c.networkError);
        CHECK(request.Status() == c.status);
        CHECK(request.IsHttpError() == (c.status >= 400));
        // 404 and 500 leave a message as well, though they are no network errors.
        CHECK(request.Error().empty() == (c.status == 200));
        CHECK(request.Body().size() == c.body);
        // The limit is 40 s of frame time, which is 2400 frames at 60 a second.
        if (stalls) CHECK(frames == doctest::Approx(40 * 60).epsilon(0.02));
    }

    const WebRequest limited = WebRequest::Get(peer.url + "/large", large.size() - 1);
    Await(limited);
    CHECK(limited.IsNetworkError());
    for (const char* url : {"http://127.0.0.1:1/refused", "file:///etc/passwd", "no address"}) {
        const WebRequest request = WebRequest::Get(url);
        Await(request);
        CHECK(request.IsNetworkError());
    }
}

TEST_CASE("results change only when a frame starts, and a dropped request disturbs nobody") {
    Clock::UseFixedStep(0);
    Peer peer({{"GET /a", {"HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\na"}},
               {"GET /stalled", {"HTTP/1.1 200 OK\r\n\r\nx", Peer::eThen::Stall}}});
    auto dropped = std::make_unique<WebRequest>(WebRequest::Get(peer.url + "/stalled"));
    WebRequest a = WebRequest::Get(peer.url + "/a");
    // Up to 100 ms of real time let the answers come in, yet nothing may show before the frame
    // starts.
    for (int i = 0; i < 20; ++i) WebRequest::Wait(5);
    CHECK_FALSE(a.IsDone());
    CHECK(dropped->Progress() == 0);
    RunFrame();
    CHECK(a.IsDone());
    CHECK(dropped->Progress() > 0);
    dropped.reset();
    RunFrame();
    CHECK(a.TakeBody() == Bytes{'a'});
}

TEST_CASE("no connection within 15 s is a network error") {
    Clock::UseFixedStep(0);
    // A queue of one that is full: the system drops further attempts without a word.
    const UniqueFd listener(socket(AF_INET, SOCK_STREAM, 0)), first(socket(AF_INET, SOCK_STREAM, 0));
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    REQUIRE(bind(listener.Get(), reinterpret_cast<sockaddr*>(&address), size) == 0);
    REQUIRE(listen(listener.Get(), 0) == 0);
    getsockname(listener.Get(), reinterpret_cast<sockaddr*>(&address), &size);
    // Nobody accepts, so this connection stays in the queue and fills it.
    REQUIRE(connect(first.Get(), reinterpret_cast<sockaddr*>(&address), size) == 0);
    const WebRequest request = WebRequest::Get("http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
    // 15 s at 60 frames a second are 900 frames.
    CHECK(Await(request, 0) == doctest::Approx(15 * 60).epsilon(0.02));
    CHECK(request.IsNetworkError());
}
