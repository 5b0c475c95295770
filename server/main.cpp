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

static volatile sig_atomic_t ended = 0;

static uint16_t ReadPort(const std::string& text) {
    const unsigned long port = std::stoul(text);
    if (port > UINT16_MAX) throw std::invalid_argument(text);
    return uint16_t(port);
}

static ServerOptions ReadOptions(int count, char** arguments) {
    ServerOptions options{.dataFolder = Files::DataFolder() + "/server",
                          .staticFolder = Files::ResourceFolder() + "/../server"};
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name == "--dev") {
            options.isForDevelopers = true;
            continue;
        }
        if (i + 1 == count) throw std::invalid_argument(name);
        const std::string value = arguments[++i];
        if (name == "--port")
            options.port = ReadPort(value);
        else if (name == "--data")
            options.dataFolder = value;
        else if (name == "--static")
            options.staticFolder = value;
        else if (name == "--log")
            options.logFile = value;
        else
            throw std::invalid_argument(name);
    }
    return options;
}

int main(int count, char** arguments) {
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
        Server server(ReadOptions(count, arguments));
        printf("listening on %s\n", server.Url().c_str());
        fflush(stdout);
        while (!ended) server.RunOnce(-1);
        return 0;
    } catch (const std::invalid_argument&) {
        fputs(USAGE, stderr);
        return 2;
    } catch (const std::exception& error) {
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
