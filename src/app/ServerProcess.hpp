#pragma once
#include "engine/core/UniqueFd.hpp"
#include <string>
#include <sys/types.h>

// The server program that stands beside the game, for as long as this lives.
class ServerProcess {
public:
    ServerProcess(const std::string& dataFolder, bool isForDevelopers);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    // Waits until the server listens; throws std::runtime_error when it does not start.
    const std::string& Url();

private:
    pid_t process = -1;
    UniqueFd output;   // until it has told its address
    std::string url;
};
