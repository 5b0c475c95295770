#pragma once
#include "server/accounts/AccountStore.hpp"
#include "tools/balance/Learner.hpp"

struct PlayedMatch {
    int tier = 0;   // of its arena
    bool isWon = false;
    float seconds = 0;
};

// An account that plays against the computer by the server's rules: with the chests of its matches, and what they hold.
class Career {
public:
    // New, or with words for GrowAccount one that has come far.
    Career(const Skill& skill, uint32_t seed, const std::vector<std::string>& grown = {});

    PlayedMatch Play();
    void OpenFullChests();
    int UpgradeDeck();   // while there are cards and coins; answers how many times

private:
    const Skill& skill;
    Account account;
};

// Prints how players of every skill fare: in training, in two arenas, and in the first matches of new accounts.
void PrintCareers(int players, int matches, int seed);
