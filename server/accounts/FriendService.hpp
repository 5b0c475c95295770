#pragma once
#include "account/records/FriendRecords.hpp"
#include <unordered_map>

class AccountStore;
class Api;
class ServerClock;
struct Account;

// Who knows whom, who is there now, and challenges between friends. Games ask every 10 seconds what is new.
class FriendService {
public:
    FriendService(AccountStore& accounts, const ServerClock& clock, std::vector<uint16_t> matchmakingPorts)
        : accounts(accounts), clock(clock), matchmakingPorts(std::move(matchmakingPorts)) {}
    void AddTo(Api& api);

private:
    void AddLists(Api& api);
    void AddChallenges(Api& api);
    void AddLeaderboard(Api& api);
    bool IsRecent(const std::unordered_map<uint32_t, int64_t>& times, uint32_t playerId) const;
    Ptr<FriendPresenceData> PresenceOf(uint32_t playerId) const;
    void Befriend(Account& a, Account& b);
    void Changed(const Ptr<Account>& other);   // saves it, and its game hears of the new lists

    AccountStore& accounts;
    const ServerClock& clock;
    const std::vector<uint16_t> matchmakingPorts;
    std::unordered_map<uint32_t, int64_t> lastSeen, lastChanged;   // players and their lists: unix seconds
    std::vector<Ptr<FriendChallengeData>> challenges;
    uint32_t lastChallengeId = 0;
};
