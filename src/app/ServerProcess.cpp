#include "app/ServerProcess.hpp"
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

constexpr const char* GREETING = "listening on ";

ServerProcess::ServerProcess(const std::string& dataFolder, bool isForDevelopers)
    : dataFolder(dataFolder), isForDevelopers(isForDevelopers) {
    std::error_code ignored;   // the server says what it cannot write
    std::filesystem::create_directories(dataFolder, ignored);
    Start("0");
}

void ServerProcess::Start(const std::string& port) {
    const std::string file =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../server/morvane-server";
    const std::string log = dataFolder + "/requests.log";
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe to the local server");
    output = UniqueFd(ends[0]);
    const UniqueFd write(ends[1]);
    const pid_t game = getpid();
    // The game obeys SIGTERM in its own way. One that is sent to the new process meanwhile must end that.
    sigset_t ending, usual;
    sigemptyset(&ending);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, &usual);
    process = fork();
    if (process == 0) signal(SIGTERM, SIG_DFL);
    pthread_sigmask(SIG_SETMASK, &usual, nullptr);
    if (process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);   // the server ends with the game, however that ends
        if (getppid() != game) _exit(0);    // it has ended already
        setpgid(0, 0);                      // Ctrl+C is for the game, which says goodbye to the server
        dup2(write.Get(), STDOUT_FILENO);
        execl(file.c_str(), file.c_str(), "--port", port.c_str(), "--data", dataFolder.c_str(), "--log",
              log.c_str(), isForDevelopers ? "--dev" : nullptr, nullptr);
        _exit(127);
    }
}

std::string ServerProcess::ReadUrl() {
    std::string line;
    for (char c; read(output.Get(), &c, 1) == 1 && c != '\n';) line += c;
    output = {};
    return line.starts_with(GREETING) ? line.substr(std::string_view(GREETING).size()) : "";
}

const std::string& ServerProcess::Url() {
    if (!url.empty()) return url;
    url = ReadUrl();
    if (url.empty()) throw std::runtime_error("The local server did not start");
    // A developer who ends it wants to see the game without it.
    if (!isForDevelopers) keeper = std::thread(&ServerProcess::KeepRunning, this);
    return url;
}

void ServerProcess::KeepRunning() {
    const std::string port = url.substr(url.rfind(':') + 1);
    for (bool runs = true;; runs = !ReadUrl().empty()) {
        if (!runs) sleep(1);   // its folder or port may be free by then
        waitpid(process, nullptr, 0);
        const std::lock_guard lock(starting);
        if (isEnding) return;
        Start(port);
    }
}

ServerProcess::~ServerProcess() {
    {
        const std::lock_guard lock(starting);
        isEnding = true;
        if (process > 0) kill(process, SIGTERM);
    }
    if (keeper.joinable())
        keeper.join();
    else if (process > 0)
        waitpid(process, nullptr, 0);
}
