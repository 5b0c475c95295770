/*
 * Plays matches between players without a screen, each in a process of its own, and reports by the
 * exit status whether any of them failed. The parent reads the options, starts a server if none is
 * named, forks one child for each player and waits for them all. A child moves its Duellist on
 * frame by frame: clock first, then answers from the web, then the player. Without --real-time the
 * frames run on a fixed step and each ends in a LockStep, which is told how many players there
 * are.
 */
#include "app/Options.hpp"
#include "app/ServerProcess.hpp"
#include "duel/Duellist.hpp"
#include "engine/core/Arguments.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/LockStep.hpp"
#include "engine/core/WebRequest.hpp"
#include <cstdio>
#include <optional>
#include <sys/wait.h>
#include <unistd.h>

constexpr const char* USAGE =
    "morvane-duel [options]: plays matches without a screen and prints their results\n"
    "  --server URL    where to play; a server of its own without it. On others beginners meet only the "
    "computer\n"
    "  --players N     that search at the same time; 2 without it. A single one gets a computer opponent\n"
    "  --matches N     of each player, one after the other\n"
    "  --data DIR      where the players' accounts are kept\n"
    "  --friends       two players who meet by a challenge\n"
    "  --leave PHASE   each player gives up there once: Ping, Search or Join\n"
    "  --crash PHASE   there the server ends without a word: Search, Join, Versus or Match; for one player\n"
    "  --real-time     as fast as people play; without it the clock runs as fast as the machine can\n"
    "  --set NAME=VALUE  a setting of the game: road=20,100,150,50 loses one datagram in 20, damages one in\n"
    "                  100, delays all by 150 ms and repeats one in 50, followed by noise; for real time "
    "only\n";

struct DuelOptions {
    std::string server, data = Files::DataFolder() + "/duel";
    int players = 2;
    bool realTime = false, friends = false;
    DuelPlan plan;
};

// Each player is a process of its own, as each game is.
static int Play(const DuelOptions& options, int number) {
    // Folder and address both end in the player's number, so player 2 keeps its files in DATA/2
    // and calls SERVER/2.
    Files::SetDataFolder(options.data + "/" + std::to_string(number));
    if (!options.realTime) Clock::UseFixedStep(Clock::UnixMs());
    std::optional<LockStep> lockStep;
    if (!options.realTime) lockStep.emplace(options.server, options.players, Clock::UnixMs());
    DuelPlan plan = options.plan;
    if (options.friends) plan.friendFile = options.data + "/friend";
    // Matters with --friends, where ReadOptions insists on two players: the first waits and the
    // second challenges.
    plan.challenges = number > 1;
    Duellist player(options.server + "/" + std::to_string(number), plan);
    while (!player.IsDone()) {
        Clock::BeginFrame();
        WebRequest::Deliver();
        KivApiServer::Tick();
        player.Tick(Clock::dt);
        if (lockStep)
            lockStep->EndFrame(&WebRequest::Move);
        else
            WebRequest::Wait(int(Clock::STEP * 1000));
    }
    return player.HasFailed();
}

// Options take effect in the order given, and the checks that need all of them follow the loop.
// Slashes at the end of the server go, because Play appends "/" and a number.
static DuelOptions ReadOptions(int count, char** words) {
    DuelOptions options;
    Arguments arguments(count, words, USAGE);
    while (arguments.Next()) {
        std::string setting;
        if (arguments.Is("--real-time"))
            options.realTime = true;
        else if (arguments.Is("--friends"))
            options.friends = true;
        else if (arguments.Is("--server"))
            arguments.Take(options.server);
        else if (arguments.Is("--data"))
            arguments.Take(options.data);
        else if (arguments.Is("--players"))
            arguments.Take(options.players);
        else if (arguments.Is("--matches"))
            arguments.Take(options.plan.matches);
        else if (arguments.Is("--leave"))
            arguments.Take(options.plan.leaves);
        else if (arguments.Is("--crash"))
            arguments.Take(options.plan.crashes);
        else if (arguments.Is("--set"))
            arguments.Take(setting);
        else
            arguments.FailAsUnknown();
        while (options.server.ends_with('/')) options.server.pop_back();
        // Splits at the first equals sign: road=20,100,150,50 sets road to 20,100,150,50. For
        // other options the setting is empty and neither branch runs.
        const size_t equals = setting.find('=');
        if (equals != setting.npos)
            Options::Set(setting.substr(0, equals), setting.substr(equals + 1));
        else if (!setting.empty())
            arguments.Fail("--set needs NAME=VALUE");
    }
    if (options.players < 1 || options.plan.matches < 1) arguments.Fail("Somebody has to play");
    if (options.friends && options.players != 2) arguments.Fail("--friends is for two players");
    return options;
}

int main(int count, char** arguments) {
    try {
        DuelOptions options = ReadOptions(count, arguments);
        std::optional<ServerProcess> server;
        // Has to be read before the next line, which fills in the address of the server started
        // here.
        options.plan.isExperienced = options.server.empty();
        // Started before the forks, so that all players inherit one address. The optional keeps
        // the object until the players have been waited for.
        if (options.server.empty()) options.server = server.emplace(options.data + "/server", true).Url();
        std::vector<pid_t> players;
        for (int number = 1; number <= options.players; ++number) {
            // In the child fork returns 0. _Exit then ends it without unwinding main, so the
            // parent's server object is not destroyed there a second time.
            players.push_back(fork());
            if (players.back() == 0) std::_Exit(Play(options, number));
        }
        bool hasFailed = false;
        for (const pid_t player : players) {
            int status = 0;
            waitpid(player, &status, 0);
            // A player ended by a signal has no exit status and counts as failed too. The loop
            // goes on after a failure, so that no child is left behind.
            hasFailed |= !WIFEXITED(status) || WEXITSTATUS(status) != 0;
        }
        return hasFailed;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
