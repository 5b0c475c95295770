/*
 * Talks to the server in raw bytes, below the level of requests and records. A table pairs what is
 * sent with the first line of the answer and with whether the connection ends after it; further
 * cases cover several requests in one go and more connections than the server keeps. Connections
 * come from LocalServer::Connect, so the server works in this same thread, whenever a connection
 * sends or reads. One server goes through the whole table, and must still answer at its end.
 */
#include "engine/core/Files.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

// Without a line break, find gives npos and the whole text is returned, so a connection that
// closed silently compares as an empty line.
static std::string FirstLine(const std::string& text) { return text.substr(0, text.find("\r\n")); }

TEST_CASE("whatever is sent, the server answers or closes, and serves the next one") {
    const std::string post = "POST /dev HTTP/1.1\r\n";
    const std::string known = "condition none";   // 14 bytes
    struct Case {
        std::string what;
        std::string sent;
        std::string answer;   // its first line
        bool closes = false;
    };
    // The chunks spell the same 14 bytes as the plain length: 9 for "condition", whose size
    // carries an extension, 5 for " none", then the closing 0 with a trailer. The noise needs its
    // explicit size of 10, as a string made from the literal alone would end at the zero byte
    // inside it.
    const Case cases[] = {
        {"a length", post + "Content-Length: 14\r\n\r\n" + known, "HTTP/1.1 200 OK"},
        {"chunks",
         post + "Transfer-Encoding: chunked\r\n\r\n9;x=y\r\ncondition\r\n5\r\n none\r\n0\r\nA: b\r\n\r\n",
         "HTTP/1.1 200 OK"},
        {"a client that waits for leave to send", post + "Expect: 100-continue\r\nContent-Length: 14\r\n\r\n",
         "HTTP/1.1 100 Continue"},
        {"the last request of a connection", post + "Connection: close\r\nContent-Length: 14\r\n\r\n" + known,
         "HTTP/1.1 200 OK", true},
        {"an old client", "POST /dev HTTP/1.0\r\nContent-Length: 14\r\n\r\n" + known, "HTTP/1.1 200 OK",
         true},
        {"an unknown place", "GET /nothing HTTP/1.1\r\n\r\n", "HTTP/1.1 404 Not Found"},
        {"a page in a browser", post + "Origin: http://x\r\nContent-Length: 14\r\n\r\n" + known,
         "HTTP/1.1 403 Forbidden"},
        {"a page that wants an account", "POST /v1.0.4/editor/login HTTP/1.1\r\nOrigin: http://x\r\n\r\n",
         "HTTP/1.1 403 Forbidden"},
        {"a way out of the folder", "GET /static/v1.0.4/..%2f..%2fetc/passwd HTTP/1.1\r\n\r\n",
         "HTTP/1.1 404 Not Found"},
        {"a way out through the bundles", "GET /static/v1.0.4/bundles/ios/../../log HTTP/1.1\r\n\r\n",
         "HTTP/1.1 404 Not Found"},
        {"a name longer than any file's",
         "GET /static/v1.0.4/" + std::string(1000, 'a') + " HTTP/1.1\r\n\r\n", "HTTP/1.1 404 Not Found"},
        {"noise", std::string("\x16\x03\x01\0\xff\xfe\r\n\r\n", 10), "HTTP/1.1 400 Bad Request", true},
        {"no path", "GET  HTTP/1.1\r\n\r\n", "HTTP/1.1 400 Bad Request", true},
        {"a broken escape", "GET /a%0 HTTP/1.1\r\n\r\n", "HTTP/1.1 400 Bad Request", true},
        {"an escaped zero", "GET /a%00b HTTP/1.1\r\n\r\n", "HTTP/1.1 400 Bad Request", true},
        {"a later version", "GET / HTTP/2.0\r\n\r\n", "HTTP/1.1 505 HTTP Version Not Supported", true},
        {"an unknown method", "DELETE / HTTP/1.1\r\n\r\n", "HTTP/1.1 405 Method Not Allowed", true},
        {"a negative length", post + "Content-Length: -1\r\n\r\n", "HTTP/1.1 400 Bad Request", true},
        {"two lengths", post + "Content-Length: 1\r\nContent-Length: 2\r\n\r\n", "HTTP/1.1 400 Bad Request",
         true},
        {"a length and chunks", post + "Content-Length: 1\r\nTransfer-Encoding: chunked\r\n\r\n",
         "HTTP/1.1 400 Bad Request", true},
        {"a body without end", post + "Content-Length: 99999999999\r\n\r\n", "HTTP/1.1 413 Content Too Large",
         true},
        {"a chunk without end", post + "Transfer-Encoding: chunked\r\n\r\nffffffff\r\n",
         "HTTP/1.1 413 Content Too Large", true},
        {"a chunk of -1", post + "Transfer-Encoding: chunked\r\n\r\n-1\r\n", "HTTP/1.1 400 Bad Request",
         true},
        {"a line without end", "GET /" + std::string(100'000, 'a'),
         "HTTP/1.1 431 Request Header Fields Too Large", true},
        {"a thousand headers",
         "GET / HTTP/1.1\r\n" +
             [] {
                 // Just 6,000 bytes in all, far shorter than the endless line above: here it is
                 // the number of headers that is too great.
                 std::string headers;
                 for (int i = 0; i < 1000; ++i) headers += "a: b\r\n";
                 return headers;
             }() +
             "\r\n",
         "HTTP/1.1 431 Request Header Fields Too Large", true},
    };
    LocalServer local;
    for (const Case& c : cases) {
        INFO(c.what);
        // Sent whole and then byte by byte: the answer must not depend on where the network cuts a
        // request. Inputs over 1000 bytes go whole only, because each piece costs a round of the
        // server.
        for (const bool inPieces : {false, true}) {
            if (inPieces && c.sent.size() > 1000) continue;
            RawConnection connection = local.Connect();
            for (size_t i = 0; i < c.sent.size(); i += inPieces ? 1 : c.sent.size()) {
                connection.Send(std::string_view(c.sent).substr(i, inPieces ? 1 : std::string::npos));
            }
            CHECK(FirstLine(connection.Read()) == c.answer);
            // The end of a connection is noticed only while receiving, and may come after the
            // answer. This further read waits for it; for the other cases HasClosed tells that no
            // end has been seen so far.
            if (c.closes) connection.Read();
            CHECK(connection.HasClosed() == c.closes);
        }
    }
    CHECK(local.Dev("condition none") == "");
}

TEST_CASE("a connection serves one request after the other, also when they come together") {
    LocalServer local;
    // The address names a platform folder that the file's own path lacks: the server has to find
    // the shared bundle all the same.
    Files::Write(local.folder / "static/bundles/music", "0123456789");
    RawConnection connection = local.Connect();
    const std::string get = "GET /static/v1.0.4/bundles/android/music HTTP/1.1\r\n\r\n";
    // The three requests arrive in one piece, and the answers must come in the same order. Cutting
    // off the first three letters turns GET into HEAD.
    connection.Send(get + get + "HEAD" + get.substr(3));
    CHECK(connection.Read().ends_with("\r\n\r\n0123456789"));
    CHECK(connection.Read().ends_with("\r\n\r\n0123456789"));
    // HEAD announces 10 bytes that never follow, so Read waits for them in vain and then hands
    // over the bare head. For that reason it has to come last.
    CHECK(connection.Read().ends_with("Content-Length: 10\r\n\r\n"));
}

TEST_CASE("more connections than the server holds: the longest unused one goes") {
    LocalServer local;
    RawConnection first = local.Connect();
    std::vector<RawConnection> many;
    // Each Connect lets the server work one round, so it meets the connections one by one, and
    // `first` stays the one unused for longest.
    for (int i = 0; i < 250; ++i) many.push_back(local.Connect());
    many.back().Send("GET /nothing HTTP/1.1\r\n\r\n");
    CHECK(many.back().Read().starts_with("HTTP/1.1 404"));
    // Empty, as the server drops the connection without a word.
    CHECK(first.Read() == "");
    CHECK(first.HasClosed());
}
