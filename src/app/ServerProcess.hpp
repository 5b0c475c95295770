#pragma once
#include <string>
#include <sys/types.h>

// The server program that stands beside the game, for as long as this lives.
class ServerProcess {
public:
    explicit ServerProcess(
        const std::string& dataFolder);   // throws std::runtime_error when it does not start
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    const std::string& Url() const { return url; }

private:
    pid_t process = -1;
    std::string url;
};
