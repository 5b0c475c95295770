/*
 * Tests how KivApiServer queues, repeats and ends requests, against a local server that is told to
 * fail, stall or report a condition. AskingClient writes the end of each request into one string,
 * a plus for an answer and a minus for a failure, so that order and number are compared together.
 * Run lets both sides work until enough requests have ended, then hands the string over and
 * empties it.
 */
#include "account/records/GameServiceRecords.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "tests/account/ApiClient.hpp"
#include <doctest/doctest.h>
#include <sstream>

struct AskingClient : ApiClient {
    std::string ended;   // how requests ended, in order

    void Ask(const std::string& name) {
        KivApiServer::SendRequest("game/getServers/", Ptr<BaseServerRequest>::Make(),
                                  {[this, name](const std::string&) { ended += name + "+ "; }, nullptr,
                                   [this, name] { ended += name + "- "; }});
    }
    std::string Run(size_t requests) {
        // Each entry ends with one space, so counting spaces counts the ended requests.
        Until([&] { return size_t(std::ranges::count(ended, ' ')) >= requests; });
        return std::exchange(ended, {});
    }
    // The ids of the requests that reached the server, in order.
    std::vector<int> Ids() {
        std::vector<int> ids;
        std::istringstream lines(local.Dev("received game/getServers"));
        for (std::string line; std::getline(lines, line);)
            ids.push_back(Json::Make<BaseServerRequest>(line)->requestId);
        return ids;
    }
};

TEST_CASE("requests are answered in their order, each ends once, and a bad answer holds up no other") {
    AskingClient client;
    struct Case {
        std::string control, ended, heard;
    };
    // Two failures are made up for by the third attempt, three end the request with a minus. An
    // answer that arrives but is unusable ends it at once, without another attempt. Under a
    // condition both requests fail, and the application hears of it once for each.
    const Case cases[] = {
        {"", "a+ b+ ", ""},
        {"fail game/getServers 2", "a+ b+ ", ""},   // the third attempt works, still before the next request
        {"fail game/getServers 3", "a- b+ ", ""},
        {"empty game/getServers 1", "a- b+ ", ""},
        {"garbage game/getServers 1", "a- b+ ", ""},
        {"huge game/getServers 1", "a- b+ ", ""},
        {"condition inMaintenance", "a- b- ", "maintenance maintenance "},
        {"condition highLoad", "a- b- ", "load load "},
        {"condition versionMismatch 2.0", "a- b- ", "version 2.0 version 2.0 "},
        {"condition error", "a- b- ", "error error "},
        {"condition invalidSession", "a- b- ", "session session "},
        {"condition banned AB12", "a- b- ", "banned AB12 banned AB12 "},
    };
    for (const Case& c : cases) {
        INFO(c.control);
        // All cases share one client and server, so the condition of the case before has to go
        // first.
        client.local.Dev("condition none");
        if (!c.control.empty()) client.local.Dev(c.control);
        client.Ask("a");
        client.Ask("b");
        CHECK(client.Run(2) == c.ended);
        CHECK(std::exchange(client.application.heard, {}) == c.heard);
    }
}

TEST_CASE("every attempt has a new id, and comes before what was asked later") {
    AskingClient client;
    client.local.Dev("fail game/getServers 2");
    client.Ask("a");
    client.Ask("b");
    CHECK(client.Run(2) == "a+ b+ ");
    const std::vector<int> ids = client.Ids();
    // Looks for neighbours that do not differ by exactly one; finding none means that the ids rise
    // without a gap.
    const bool rising = std::ranges::adjacent_find(ids, [](int a, int b) { return b != a + 1; }) == ids.end();
    // Three attempts for a and one for b.
    CHECK(ids.size() == 4);
    CHECK(rising);
}

TEST_CASE("a request without a server ends, and one that a reload has forgotten holds up no other") {
    AskingClient client;
    KivApiServer::Initialize("http://127.0.0.1:1", API_VERSION,
                             &client.application);   // nobody listens there
    client.Ask("a");
    CHECK(client.Run(1) == "a- ");

    const auto start = [&] {
        KivApiServer::Initialize(client.local.server->Url(), API_VERSION, &client.application);
    };
    start();
    client.local.Dev("stall game/getServers 1");
    client.Ask("b");
    // Waits until the server has the request, so that the cleanup meets one that is under way.
    client.Until([&] { return client.Ids().size() == 1; });
    KivApiServer::StaticCleanup();
    start();
    client.Ask("c");
    // The forgotten b has left no entry, neither plus nor minus.
    CHECK(client.Run(1) == "c+ ");
}

TEST_CASE("a game of another version hears so") {
    AskingClient client;
    KivApiServer::Initialize(client.local.server->Url(), "1.0.3", &client.application);
    client.Ask("a");
    CHECK(client.Run(1) == "a- ");
    // The application is told the server's version, not the 1.0.3 that the client gave.
    CHECK(client.application.heard == std::string("version ") + API_VERSION + ' ');
}

TEST_CASE("a version check that the server refuses has ended, too") {
    AskingClient client;
    Files::Write(client.local.folder / "static/version2.php", "{}");
    KivApiServer::Initialize(client.local.server->Url() + "/static/v1.0.4", API_VERSION, &client.application);
    KivApiServer::CheckVersion(
        "android", [&](auto&) { client.ended += "+ "; }, nullptr, nullptr, [&] { client.ended += "- "; });
    CHECK(client.Run(1) == "- ");
}

TEST_CASE("static addresses are walked through, and the clock follows the answers") {
    AskingClient client;
    client.Ask("a");
    client.Run(1);
    CHECK(std::abs(KivApiServer::CurrentUnixTime() - LocalServer::BEGIN_UNIX) < 60);
    // This moment lies 2^31 + 9 seconds back. Cut to 32 bits, the difference would turn positive.
    CHECK(KivApiServer::GetSecondsUntil(KivApiServer::CurrentUnixTime() - (int64_t(1) << 31) - 9) < 0);
    KivApiServer::SetStaticUrls({"http://a", "http://b"});
    CHECK(KivApiServer::CurrentStaticDataUrl() == "http://a/v1.0.4");
    CHECK(KivApiServer::NextStaticURL());
    CHECK(KivApiServer::CurrentStaticDataUrl() == "http://b/v1.0.4");
    // After the last address there is no next one, and the current one becomes empty instead of
    // starting over.
    CHECK_FALSE(KivApiServer::NextStaticURL());
    CHECK(KivApiServer::CurrentStaticDataUrl() == "");
}
