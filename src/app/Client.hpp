#pragma once

#include <functional>
#include <string>

struct Options;

// Plays one game with these options until it ends; returns the program's exit status. The server is asked for its
// address when the window is open. `gamesInAll` are those that go in step on the same server.
int PlayGame(const Options& options, const std::function<std::string()>& serverUrl, int gamesInAll);
