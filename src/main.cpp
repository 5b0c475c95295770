#include "app/Client.hpp"
#include "app/Options.hpp"
#include "app/ServerProcess.hpp"
#include "engine/core/Files.hpp"
#include "engine/scene/TemplateCheck.hpp"
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

// Each game is a process of its own, with its own folders below the given ones.
static int PlayTogether(const Options& options) {
    const int count = int(options.scripts.size());
    std::vector<pid_t> games;
    for (int i = 0; i < count; ++i) {
        games.push_back(fork());
        if (games.back() != 0) continue;
        Options own = options;
        const std::string folder = "/" + std::to_string(i + 1);
        own.scripts = {options.scripts[size_t(i)]};
        own.data += folder;
        own.server += folder;   // so the server can answer them in the same order each time
        if (!own.shots.empty()) own.shots += folder;
        if (!own.sound.empty()) own.sound.insert(own.sound.rfind('/') + 1, std::to_string(i + 1) + "-");
        const auto serverUrl = [&] { return own.server; };
        std::exit(PlayGame(own, serverUrl, count));
    }
    int worst = 0;
    for (const pid_t game : games) {   // only these: the server is a child, too, and stays
        int status = 0;
        waitpid(game, &status, 0);
        worst = std::max(worst, WIFEXITED(status) ? WEXITSTATUS(status) : 1);
    }
    return worst;
}

// Held while the game runs: two games on one folder would write over each other's files.
static UniqueFd ClaimFolder(const std::string& folder) {
    std::error_code ignored;   // opening says it better
    std::filesystem::create_directories(folder, ignored);
    UniqueFd lock(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (!lock || access(folder.c_str(), W_OK) != 0)
        throw std::runtime_error(folder + " cannot be written (" + std::strerror(errno) +
                                 "). See to its rights, or choose another folder with --data.");
    if (flock(lock.Get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::runtime_error("Another game uses " + folder +
                                 ". End it, or choose another folder with --data.");
    return lock;
}

static int Run(Options options) {
    umask(077);   // who reads the player's files can play as them
    if (options.data.empty()) options.data = Files::DataFolder();
    const UniqueFd folder = ClaimFolder(options.data);
    std::optional<ServerProcess> server;
    if (options.server.empty())
        server.emplace(options.data + "/server",
                       options.dev || options.fixedStep || !options.scripts.empty());
    const auto serverUrl = [&] {
        if (!server) return options.server;
        if (options.scripts.empty()) {
            std::printf("A second player joins with: ./play --server %s --data DIR\n", server->Url().c_str());
            std::fflush(stdout);
        }
        return server->Url();
    };
    if (options.scripts.size() < 2) return PlayGame(options, serverUrl, 1);
    options.server = serverUrl();
    return PlayTogether(options);
}

int main(int count, char** arguments) {
    const Options options = Options::Parse({arguments + 1, size_t(count - 1)});
    if (!options.error.empty() || options.help) {
        std::fprintf(options.help ? stdout : stderr, "%s%s%s", options.error.c_str(),
                     options.error.empty() ? "" : "\n", Options::Help());
        return options.help ? 0 : 2;
    }
    // With its terminal the game is closed like with its window, unless nohup keeps it.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (options.checkTemplates) return CheckTemplates() + CheckRecordLines("src") == 0 ? 0 : 1;
    try {
        return Run(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
