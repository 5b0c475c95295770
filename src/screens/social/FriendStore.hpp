#pragma once
#include "account/records/FriendRecords.hpp"
#include <map>
#include <set>

// What this game knows of its friends beyond their names: who is there, and who waits for a match.
class FriendStore {
public:
    // With `fromRefresh` a list is whole: who is not in it is offline, and a challenge that is not in it is over.
    void UpdatePresenceData(const std::vector<Ptr<FriendPresenceData>>& presenceData, bool fromRefresh);
    void UpdatePresenceData(const Ptr<FriendPresenceData>& presenceData);
    struct Arrivals {
        bool any = false;   // the list held one that is not used up
        std::vector<uint32_t> newChallengers;
    };
    Arrivals UpdateChallenges(const std::vector<Ptr<FriendChallengeData>>& challenges, bool fromRefresh);
    // One that was held is used up: the server may list it for a while yet.
    void DeleteChallenge(const FriendChallengeData& challenge);
    void DeleteChallenge(uint32_t challengeId);

    bool IsPlayerOnline(uint32_t playerId) const;
    bool IsPlayerInBattle(uint32_t playerId) const;
    std::string_view GetPlayerVersion(uint32_t playerId) const;
    bool HasChallengeFromPlayer(uint32_t playerId) const { return _challenges.contains(playerId); }
    Ptr<FriendChallengeData> GetChallengeFromPlayer(uint32_t playerId) const;

    // Only of players that the server has told about.
    void UpdateOnlineStatus(uint32_t playerId, bool online);
    void SetPlayerVersion(uint32_t playerId, const std::string& version);

    static bool SortRequests(const FriendData& a, const FriendData& b);   // whether a stands above b
    bool SortFriends(const FriendData& a, const FriendData& b) const;

private:
    FriendPresenceData* PresenceOf(uint32_t playerId) const;

    std::map<uint32_t, Ptr<FriendPresenceData>> _presenceData;
    std::map<uint32_t, Ptr<FriendChallengeData>> _challenges;   // by challenger
    std::set<uint32_t> _deletedChallengeIds;
};
