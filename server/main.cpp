/*
 * Starts the server, lets it work until a signal asks for the end, and gives the exit code. The
 * options are read first, then signals, file rights and random numbers are set up, and only then
 * is the Server made, so that it runs under all of them. Its address goes to standard output as
 * soon as it exists. The handler only sets a flag, which the loop looks at between two rounds.
 */
#include "engine/core/Arguments.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Random.hpp"
#include "server/Server.hpp"
#include <csignal>
#include <cstdio>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

constexpr const char* USAGE =
    "morvane-server [options]: the game's servers for the games of this machine\n"
    "  --port N        without it the folder's own, or a free one while that is taken\n"
    "  --data DIR      where accounts are stored; the folder server among the player's files without it\n"
    "  --static DIR    what games download; the built content without it\n"
    "  --log FILE      one line a request; standard error without it\n"
    "  --dev           obeys developer controls and goes in step with scripts, for every program of this "
    "machine\n";

// A handler may interrupt at any point, and this is the type that the language lets it write.
static volatile sig_atomic_t ended = 0;

static ServerOptions ReadOptions(int count, char** words) {
    // The defaults stand first, and the options given replace them one by one.
    ServerOptions options{.dataFolder = Files::DataFolder() + "/server",
                          .staticFolder = Files::ResourceFolder() + "/../server"};
    for (Arguments arguments(count, words, USAGE); arguments.Next();) {
        if (arguments.Is("--dev"))
            options.isForDevelopers = true;
        else if (arguments.Is("--port"))
            arguments.Take(options.port);
        else if (arguments.Is("--data"))
            arguments.Take(options.dataFolder);
        else if (arguments.Is("--static"))
            arguments.Take(options.staticFolder);
        else if (arguments.Is("--log"))
            arguments.Take(options.logFile);
        else
            arguments.FailAsUnknown();
    }
    return options;
}

int main(int count, char** arguments) {
    const ServerOptions options = ReadOptions(count, arguments);
    // Held back but for the waits in RunOnce: a signal always ends a wait, and nothing is left half done.
    sigset_t ends;
    sigemptyset(&ends);
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        sigaddset(&ends, signal);
        std::signal(signal, [](int) { ended = 1; });
    }
    sigprocmask(SIG_BLOCK, &ends, nullptr);

    umask(077);   // who reads the accounts can play as their players
    Random::shared.Seed(std::random_device()());
    try {
        Server server(options);
        printf("listening on %s\n", server.Url().c_str());
        // Output into a pipe is buffered, and without this a program that waits for the address
        // would not see it while the server runs.
        fflush(stdout);
        while (!ended) server.RunOnce(-1);
        return 0;
    } catch (const std::exception& error) {
        // A failed start, such as no port to listen on, ends here, and so does an exception out of
        // a round.
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
