/*
 * Checks the server's answers that need no particular player: the version check and static files,
 * the server list, and the reports the game sends. The rest is about the developer's words, which
 * spoil answers, set conditions, move the clock or show what was received. Each case starts a
 * local server of its own, gives it files or words, and then looks at the next answers, as raw
 * text where the form of the answer matters.
 */
#include "account/records/GameServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "content/GameRes.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("the version check lists what the static addresses hand out") {
    LocalServer local;
    Files::Write(local.folder / "static/bundles/music", "songs");
    const auto list = [&](const std::string& platform) {
        CheckVersionResponse response;
        CHECK(Json::Read(local.Post("/version2.php", R"({"platform":")" + platform + "\"}"), response));
        return response;
    };
    const auto android = list("android").staticData;
    REQUIRE(android.size() == 2);
    // The platform goes into the listed name though the file lies in bundles/music; 5 is the
    // length of "songs".
    CHECK(android[0] == StaticFileInfoItem{"bundles/android/music", Cipher::Md5(AsBytes("songs")), 5});
    CHECK(android[1].name == "data.tar.gz");
    CHECK(list("ios").staticData[0].name == "bundles/ios/music");
    CHECK(list("toaster").invalidPlatform);

    const ServerData servers = local.Ask<GetServerListResponse>("game/getServers", "{}").serverData;
    CHECK(servers.matchMakingServers.size() == 2);
    CHECK(servers.staticUrls.size() == 2);
    for (const std::string& address : servers.staticUrls) {
        RawConnection connection = local.Connect();
        // Cuts the server's own address off the front, since the request line needs only the path.
        connection.Send("GET " + address.substr(local.server->Url().size()) +
                        "/v1.0.4/bundles/android/music HTTP/1.1\r\n\r\n");
        CHECK(connection.Read().ends_with("\r\n\r\nsongs"));
    }

    Files::Write(local.folder / "static/data.tar.gz",
                 GameRes::Pack({{"CardDataFile", "the first half"}}, ".json"));
    // A pack with one file of definitions cannot replace the whole set, so the list still names
    // the former data with the former hash and size.
    CHECK(list("android").staticData == android);
    CHECK(DefManager::initialized);   // matches go on by the old ones
    Files::Write(local.folder / "static/bundles/music", "newer songs");
    CHECK(list("android").staticData[0].hash == Cipher::Md5(AsBytes("newer songs")));
}

TEST_CASE("a developer spoils answers of one operation, so many times") {
    struct Case {
        std::string words;
        std::function<bool(const std::string& answer, bool closed)> isSpoilt;
    };
    // Each test must tell its kind from a whole answer. A stalled answer is empty on an open
    // connection, while a cut one has closed after part of the body, so "success" is already
    // there.
    const Case cases[] = {
        {"fail", [](auto& answer, bool) { return answer.starts_with("HTTP/1.1 500"); }},
        {"stall", [](auto& answer, bool closed) { return answer.empty() && !closed; }},
        {"cut",
         [](auto& answer, bool closed) { return closed && answer.find("\"success\"") != std::string::npos; }},
        {"garbage", [](auto& answer, bool) { return answer.find("success") == std::string::npos; }},
        {"empty", [](auto& answer, bool) { return answer.ends_with("Content-Length: 0\r\n\r\n"); }},
        {"huge", [](auto& answer, bool) { return answer.size() > 50'000'000; }},
    };
    LocalServer local;
    for (const Case& c : cases) {
        INFO(c.words);
        CHECK(local.Dev(c.words + " game/getServers 1") == "");
        // The word asks for one spoilt answer: the first must be spoilt, the second whole again.
        for (int time = 0; time < 2; ++time) {
            // A new connection each time, because a stalled or cut one is of no use for the second
            // request.
            RawConnection connection = local.Connect();
            connection.Send(PostRequest("/v1.0.4/game/getServers", "{}"));
            const std::string answer = connection.Read();
            CHECK(c.isSpoilt(answer, connection.HasClosed()) == (time < 1));
        }
    }
}

TEST_CASE("what a developer has misspelt is answered with the usage") {
    LocalServer local;
    local.LogIn();
    for (const std::string words :
         {"fail", "fail game/getServers many", "faults non", "clock abc", "announce maintenance soon",
          "match 1 foo 1", "match 1 won 1x", R"(next {"nonsens": 1})", R"(running {"timeLeft": "abc"})",
          R"(account 1 {"nonsense": 9000})", R"(grown 2 {"trophis": 777})", "grown 2 coins=many"}) {
        INFO(words);
        // The usage is known by the first word and a space: "match 1 foo 1" looks for "match ".
        // For "fail" alone find gives npos, and substr takes the whole word.
        CHECK(local.Dev(words).find(words.substr(0, words.find(' ')) + ' ') != std::string::npos);
    }
}

TEST_CASE("conditions and the clock follow the developer") {
    LocalServer local;
    const auto ask = [&] { return local.Ask<SpecialCaseServerResponse>("game/getServers", "{}"); };
    local.Dev("condition banned ABC123");
    CHECK(ask().banned);
    CHECK(ask().bannedPlayerCode == "ABC123");
    local.Dev("condition none");
    CHECK(!ask().banned);

    local.Dev("announce maintenance 600");
    const auto announced = local.Ask<BaseServerResponse>("game/getServers", "{}");
    // The start is fixed when the word is given, so seconds that pass before the answer can only
    // shorten the 600.
    CHECK(announced.maintenanceStartUnixTime - announced.serverTime <= 600);
    CHECK(announced.maintenanceStartUnixTime > announced.serverTime);
    CHECK(announced.newVersionStartUnixTime == -1);

    const auto time = [&] { return local.Ask<BaseServerResponse>("game/getServers", "{}").serverTime; };
    const int64_t before = time();
    local.Dev("clock 3600");
    // The clock runs on while the test does; up to a minute beyond the 3600 seconds is allowed for
    // that.
    CHECK(time() - before >= 3600);
    CHECK(time() - before < 3660);
}

TEST_CASE("reports are kept as they came") {
    LocalServer local;
    local.Post("/v1.0.4/game/logError", R"({"logMessage":"first"})");
    local.Post("/v1.0.4/game/logError", R"({"logMessage":"second"})");
    // The reports come back in order of arrival, each ended by a line break; the second does not
    // replace the first.
    CHECK(local.Dev("received game/logError") == "{\"logMessage\":\"first\"}\n{\"logMessage\":\"second\"}\n");
}
