#pragma once
#include "account/records/FriendRecords.hpp"
#include <unordered_map>

class AccountStore;
class Api;
class MatchServers;
class ServerClock;
struct PlayerClientData;

// Who knows whom, who is there now, and challenges between friends. Games ask every 10 seconds, and always hear all of
// it: so it does not matter how long one was away, or which answers it has missed.
class FriendService {
public:
    FriendService(AccountStore& accounts, const ServerClock& clock, MatchServers& matches);
    void AddTo(Api& api);
    void Greet(PlayerClientData& sent);   // completes what a game gets at login

private:
    void AddLists(Api& api);
    void AddChallenges(Api& api);
    void AddDeveloperWords(Api& api);
    bool IsOnline(uint32_t playerId) const;
    Ptr<FriendPresenceData> PresenceOf(uint32_t playerId) const;
    Ptr<PlayerFriendData> ListsOf(const PlayerClientData& player);   // with everybody as they are today
    Ptr<FriendListPingData> Ping(const PlayerClientData& player);
    Ptr<FriendChallengeData> Challenge(uint32_t challengerId, uint32_t challengeeId, int port);

    AccountStore& accounts;
    const ServerClock& clock;
    MatchServers& matches;
    std::unordered_map<uint32_t, int64_t> lastSeen;   // unix seconds, by player
    uint32_t lastChallengeId = 0;
};
