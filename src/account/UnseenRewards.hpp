#pragma once
#include "account/records/RewardRecords.hpp"

// What the player has been given and is yet to see, as in chests that are opened one after the other. Answers tell whole
// balances, so all of it goes into the account before anything newer does.
class UnseenRewards {
public:
    static void Add(const std::vector<Ptr<RewardData>>& rewards);   // of one answer
    static void Process();

    static inline std::vector<Ptr<RewardData>> waiting;
};
