#pragma once
#include "account/records/FriendRecords.hpp"
#include <set>

// Who of the friends is there, and who waits for a match: as the last ping has told it.
class FriendStore {
public:
    // Who is not in it counts as offline. Other answers may tell of a change, which holds until the next ping.
    static FriendPresenceData& PresenceOf(uint32_t playerId);

    Ptr<FriendChallengeData> GetChallengeFromPlayer(uint32_t playerId) const;
    bool HasChallengeFromPlayer(uint32_t playerId) const { return bool(GetChallengeFromPlayer(playerId)); }
    // It is used up: pings may list it for a while yet.
    void DeleteChallenge(const FriendChallengeData& challenge) { _deletedChallengeIds.insert(challenge.id); }

    static bool SortRequests(const FriendData& a, const FriendData& b);   // whether a stands above b
    bool SortFriends(const FriendData& a, const FriendData& b) const;

private:
    std::set<uint32_t> _deletedChallengeIds;
};
