#include "app/ServerProcess.hpp"
#include "engine/core/UniqueFd.hpp"
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

constexpr const char* GREETING = "listening on ";

ServerProcess::ServerProcess(const std::string& dataFolder) {
    const auto program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../server/morvane-server";
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe to the local server");
    const UniqueFd read(ends[0]);
    UniqueFd write(ends[1]);
    process = fork();
    if (process == 0) {
        dup2(write.Get(), STDOUT_FILENO);
        const std::string file = program, log = dataFolder + "/requests.log";
        std::filesystem::create_directories(dataFolder);
        execl(file.c_str(), file.c_str(), "--with-parent", "--data", dataFolder.c_str(), "--log", log.c_str(),
              nullptr);
        _exit(127);
    }
    write = {};
    std::string line;
    for (char c; ::read(read.Get(), &c, 1) == 1 && c != '\n';) line += c;
    if (!line.starts_with(GREETING))
        throw std::runtime_error("The local server did not start: " + program.string());
    url = line.substr(std::string_view(GREETING).size());
}

ServerProcess::~ServerProcess() {
    if (process <= 0) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
}
