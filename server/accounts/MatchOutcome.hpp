#pragma once
#include "net/match/MatchEnums.hpp"
#include "server/matches/ChallengeTally.hpp"
#include <cstdint>

class Api;
class MatchServers;
struct Account;

// A finished match as one of its players sees it. Neither won nor lost is a draw.
struct MatchOutcome {
    eGameMode mode = eGameMode::Regular;
    bool won = false, lost = false;
    int knockOuts = 0, deaths = 0;   // of heroes
    bool razedCastle = false;        // the opponent's
    int64_t opponentTrophies = 0;
    int heroCardId = -1, livesLeft = 0;
    ChallengeTally tally;
    float seconds = 0;   // of play
    bool reachedOvertime = false;

    bool IsStellar() const { return won && deaths == 0 && knockOuts >= 3; }
};

// Adds it to the account and answers the trophies won or lost. Practice changes nothing, and matches
// between friends count only for the challenges that ask for them.
int AddMatchOutcome(Account& account, const MatchOutcome& outcome);

// "player/checkMatchResults": the game asks for the account when the results are shown.
void AddMatchOperations(Api& api, const MatchServers& matches);
