/*
 * Reads presence and challenges out of the last friend ping held in the player's data, and orders
 * friends for display. Lookups go to that data anew, so a replaced ping counts at once. The store
 * itself keeps only the ids of challenges that are used up.
 */
#include "screens/social/FriendStore.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"

FriendPresenceData& FriendStore::PresenceOf(uint32_t playerId) {
    return *Hold(PlayerManager::playerData->friendPingData->presenceInfo, &FriendPresenceData::id, playerId);
}

Ptr<FriendChallengeData> FriendStore::GetChallengeFromPlayer(uint32_t playerId) const {
    if (!PlayerManager::IsFriend(playerId)) return nullptr;   // removed since the ping
    for (const auto& challenge : PlayerManager::playerData->friendPingData->challenges)
        if (challenge->challengerId == playerId && !_deletedChallengeIds.contains(challenge->id))
            return challenge;
    return nullptr;
}

bool FriendStore::SortRequests(const FriendData& a, const FriendData& b) {
    // The unsigned parameter keeps bytes above 127 from reaching std::tolower as negative values,
    // which it does not accept.
    const auto lower = [](unsigned char c) { return std::tolower(c); };
    return std::ranges::lexicographical_compare(a.name, b.name, {}, lower, lower);
}

bool FriendStore::SortFriends(const FriendData& a, const FriendData& b) const {
    // Presence is asked first, so an offline challenger still gets 2.
    const auto group = [this](const FriendData& player) {
        return !PresenceOf(player.id).online ? 2 : HasChallengeFromPlayer(player.id) ? 0 : 1;
    };
    return group(a) != group(b) ? group(a) < group(b) : SortRequests(a, b);
}
