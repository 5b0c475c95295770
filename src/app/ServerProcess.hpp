#pragma once
#include "engine/core/UniqueFd.hpp"
#include <mutex>
#include <string>
#include <sys/types.h>
#include <thread>

// The server program that stands beside the game, for as long as this lives. When it fails it is started again at the
// same address: accounts and sessions are in its folder, so only the matches that ran are lost.
class ServerProcess {
public:
    ServerProcess(const std::string& dataFolder, bool isForDevelopers);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    // Waits until the server listens; throws std::runtime_error when it does not start.
    const std::string& Url();

private:
    void Start(const std::string& port);
    std::string ReadUrl();   // empty when it did not start
    void KeepRunning();      // in a thread of its own

    const std::string dataFolder;
    const bool isForDevelopers;
    std::mutex starting;   // held while the process is another one, or ends for good
    bool isEnding = false;
    pid_t process = -1;
    UniqueFd output;   // until it has told its address
    std::string url;
    std::thread keeper;
};
