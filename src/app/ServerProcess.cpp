#include "app/ServerProcess.hpp"
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

constexpr const char* GREETING = "listening on ";

ServerProcess::ServerProcess(const std::string& dataFolder, bool isForDevelopers) {
    const std::string file =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../server/morvane-server";
    const std::string log = dataFolder + "/requests.log";
    std::error_code ignored;   // the server says what it cannot write
    std::filesystem::create_directories(dataFolder, ignored);
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe to the local server");
    output = UniqueFd(ends[0]);
    const UniqueFd write(ends[1]);
    const pid_t game = getpid();
    process = fork();
    if (process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);   // the server ends with the game, however that ends
        if (getppid() != game) _exit(0);    // it has ended already
        dup2(write.Get(), STDOUT_FILENO);
        execl(file.c_str(), file.c_str(), "--data", dataFolder.c_str(), "--log", log.c_str(),
              isForDevelopers ? "--dev" : nullptr, nullptr);
        _exit(127);
    }
}

const std::string& ServerProcess::Url() {
    if (!output) return url;
    std::string line;
    for (char c; read(output.Get(), &c, 1) == 1 && c != '\n';) line += c;
    output = {};
    if (!line.starts_with(GREETING)) throw std::runtime_error("The local server did not start");
    return url = line.substr(std::string_view(GREETING).size());
}

ServerProcess::~ServerProcess() {
    if (process <= 0) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
}
