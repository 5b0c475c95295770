/*
 * Runs the server as a separate process and checks what only shows from outside: frames in step
 * with two games, a restart after a failure, and data that outlasts a kill. One helper starts the
 * program, learns its address from its output and ends it by a signal; the game's own server is
 * started by ServerProcess instead. Requests then go over real connections.
 */
#include "account/records/LoginRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "app/ServerProcess.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/LockStep.hpp"
#include "engine/core/WebRequest.hpp"
#include "tests/TempFolder.hpp"
#include "tests/server/LocalServer.hpp"
#include <csignal>
#include <doctest/doctest.h>
#include <fstream>
#include <sys/prctl.h>
#include <sys/wait.h>

namespace fs = std::filesystem;

// The program as players start it.
struct ServerProgram {
    explicit ServerProgram(const fs::path& folder) {
        const std::string program =
            fs::read_symlink("/proc/self/exe").parent_path() / "../server/morvane-server";
        int ends[2];
        REQUIRE(pipe(ends) == 0);
        process = fork();
        if (process == 0) {
            dup2(ends[1], 1);
            // Takes the server down with the test, so that an aborted run leaves no server behind.
            // The setting survives execl.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            execl(program.c_str(), program.c_str(), "--dev", "--data", (folder / "data").c_str(), "--log",
                  (folder / "log").c_str(), nullptr);
            // Reached only if execl fails. _exit ends the copy at once, so it never goes on
            // running the tests.
            _exit(127);
        }
        // The parent must give up its writing end; otherwise a server that ends without a word
        // would leave fscanf waiting for more input.
        close(ends[1]);
        FILE* lines = fdopen(ends[0], "r");
        char text[64] = "";
        REQUIRE(fscanf(lines, "listening on %63s", text) == 1);
        fclose(lines);
        url = text;
    }
    // Gives the raw wait status, which is 0 only for a normal exit with code 0. A process killed
    // by the signal gives another value.
    int End(int signal) {
        kill(process, signal);
        int status = 0;
        waitpid(process, &status, 0);
        return status;
    }

    pid_t process = 0;
    std::string url;
};

TEST_CASE("two games go in step with the server: each frame's requests are answered before the next one") {
    constexpr int64_t START_MS = 1'700'000'000'000;
    const TempFolder folder;
    ServerProgram server(folder.Path());

    // Gives the first frame in which the answer is missing or has another time, or 0.
    const auto play = [&](int frames) {
        LockStep step(server.url, 2, START_MS);
        RawConnection connection(server.url);
        for (int frame = 1; frame <= frames; ++frame) {
            connection.Send(PostRequest("/v1.0.4/game/getServers", "{}"));
            step.EndFrame(&WebRequest::Move);
            const std::string answer = connection.ReadNow();
            // The server's clock follows the frames: frame 59 is 983 ms after the start and still
            // in the first second, frame 60 is 1000 ms after it and shows one second more.
            const int64_t now = (START_MS + frame * 1000 / 60) / 1000;
            if (answer.find("\"serverTime\":" + std::to_string(now)) == std::string::npos) return frame;
        }
        return 0;
    };
    const pid_t second = fork();
    // The copy reports its first wrong frame as its exit code; 90 at most fits into the eight bits
    // of one.
    if (second == 0) _exit(play(90));
    CHECK(play(200) == 0);   // goes on alone when the other one has ended
    int wrongFrameOfSecond = -1;
    waitpid(second, &wrongFrameOfSecond, 0);
    CHECK(wrongFrameOfSecond == 0);

    CHECK(server.End(SIGTERM) == 0);
    CHECK(Files::ReadText(folder / "log").find("POST /v1.0.4/game/getServers 200") != std::string::npos);
}

TEST_CASE("the game's own server is started again at the same addresses when it fails") {
    const TempFolder folder;
    ServerProcess server(folder.Path(), false);
    const auto askForServers = [&] {
        const auto request = WebRequest::Post(server.Url() + "/v1.0.4/game/getServers", {'{', '}'}, {});
        for (; !request.IsDone(); WebRequest::Deliver()) WebRequest::Wait(10);
        const std::string answer(AsText(request.Body()));
        // Leaves out what stands before the server data, so that it has no part in the comparison.
        // Without that name, find gives npos and min turns it into the size: the result is empty
        // instead of an exception from substr.
        return answer.substr(std::min(answer.size(), answer.find("\"serverData\"")));
    };
    const std::string servers = askForServers();
    CHECK(servers.find("matchMakingServers") != std::string::npos);
    pid_t process = 0;
    std::ifstream("/proc/thread-self/children") >> process;
    // The pid must be positive, as kill with 0 would hit the test's own process group.
    REQUIRE(process > 0);
    kill(process, SIGKILL);
    std::string again;
    for (int i = 0; i < 500 && again.empty(); ++i) {
        WebRequest::Wait(20);
        again = askForServers();
    }
    CHECK(again == servers);
}

TEST_CASE("what the server has answered is kept when it is killed at any moment") {
    const TempFolder folder;
    std::string guid;
    int64_t answered = 0;
    for (int round = 0; round < 5; ++round) {
        ServerProgram server(folder.Path());
        RawConnection connection(server.url);
        const auto post = [&](const char* operation, const std::string& json) {
            connection.Send(PostRequest(std::string("/v1.0.4/") + operation, json));
        };
        EditorLoadPlayerRequest logIn;
        logIn.guid = guid;
        post("editor/login", Json::Write(logIn));
        const std::string answer = connection.Read();
        LoadPlayerResponse login;
        REQUIRE(Json::Read(answer.substr(answer.find("\r\n\r\n") + 4), login));
        CHECK(login.newAccountData.isNew == guid.empty());
        // The k-th update of a round writes the old count plus k, so k answers promise at least
        // that value. More may be stored, since the server can have handled updates whose answers
        // never came.
        if (answered > 0) CHECK(login.playerData->seenFlags >= answered);
        guid = login.newAccountData.guid;

        UpdateSeenFlagsRequest update;
        update.playerId = login.playerData->id;
        update.authToken = login.playerData->authToken;
        for (int i = 1; i <= 60; ++i) {
            update.seenFlags = answered + i;
            post("player/updateSeenFlags", Json::Write(update));
        }
        for (int i = 0; i < 10 * round; ++i) answered += connection.Read().find(" 200 ") != std::string::npos;
        // Rounds wait for 0, 10, 20, 30 and 40 of the 60 answers, so the kill falls among updates
        // still under way. Answers that had already left the server count too, as the player could
        // have seen them.
        server.End(SIGKILL);
        while (!connection.ReadNow().empty()) ++answered;
    }
    CHECK(answered >= 10 + 20 + 30 + 40);
}
