#pragma once

struct Options;

// Plays one game with these options until it ends; returns the program's exit status. `gamesInAll` are those that
// go in step on the same server.
int PlayGame(const Options& options, int gamesInAll);
