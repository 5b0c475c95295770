#include "screens/social/FriendStore.hpp"
#include "account/records/OverwriteInst.hpp"

void FriendStore::UpdatePresenceData(const std::vector<Ptr<FriendPresenceData>>& presenceData,
                                     bool fromRefresh) {
    if (fromRefresh)
        for (const auto& [id, presence] : _presenceData) presence->online = false;
    for (const auto& presence : presenceData) UpdatePresenceData(presence);
}

void FriendStore::UpdatePresenceData(const Ptr<FriendPresenceData>& presenceData) {
    const auto [held, isNew] = _presenceData.try_emplace(presenceData->id, presenceData);
    if (!isNew) OverwriteInst(*held->second, *presenceData);
}

FriendStore::Arrivals FriendStore::UpdateChallenges(const std::vector<Ptr<FriendChallengeData>>& challenges,
                                                    bool fromRefresh) {
    Arrivals arrivals;
    if (fromRefresh)
        for (const auto& [challenger, challenge] : _challenges) challenge->refreshed = false;
    for (const auto& challenge : challenges) {
        if (_deletedChallengeIds.contains(challenge->id)) continue;
        const auto [held, isNew] = _challenges.try_emplace(challenge->challengerId, challenge);
        if (isNew || held->second->id != challenge->id)   // who gives up may try again before the next ping
            arrivals.newChallengers.push_back(challenge->challengerId);
        if (!isNew) OverwriteInst(*held->second, *challenge);
        held->second->refreshed = arrivals.any = true;
    }
    for (auto next = _challenges.begin(); fromRefresh && next != _challenges.end();) {
        const auto challenge = (next++)->second;
        if (!challenge->refreshed) DeleteChallenge(*challenge);
    }
    return arrivals;
}

void FriendStore::DeleteChallenge(const FriendChallengeData& challenge) {
    const uint32_t id = challenge.id, challengerId = challenge.challengerId;   // it may be the one that goes
    if (_challenges.erase(challengerId) > 0) _deletedChallengeIds.insert(id);
}

void FriendStore::DeleteChallenge(uint32_t challengeId) {
    const auto held =
        std::ranges::find_if(_challenges, [=](auto& entry) { return entry.second->id == challengeId; });
    if (held != _challenges.end()) DeleteChallenge(*held->second);
}

FriendPresenceData* FriendStore::PresenceOf(uint32_t playerId) const {
    const auto found = _presenceData.find(playerId);
    return found == _presenceData.end() ? nullptr : found->second.get();
}

bool FriendStore::IsPlayerOnline(uint32_t playerId) const {
    const auto* presence = PresenceOf(playerId);
    return presence && presence->online;
}

bool FriendStore::IsPlayerInBattle(uint32_t playerId) const {
    const auto* presence = PresenceOf(playerId);
    return presence && presence->inBattle;
}

std::string_view FriendStore::GetPlayerVersion(uint32_t playerId) const {
    const auto* presence = PresenceOf(playerId);
    return presence ? std::string_view(presence->version) : std::string_view();
}

Ptr<FriendChallengeData> FriendStore::GetChallengeFromPlayer(uint32_t playerId) const {
    const auto found = _challenges.find(playerId);
    return found == _challenges.end() ? nullptr : found->second;
}

void FriendStore::UpdateOnlineStatus(uint32_t playerId, bool online) {
    if (auto* presence = PresenceOf(playerId)) presence->online = online;
}

void FriendStore::SetPlayerVersion(uint32_t playerId, const std::string& version) {
    if (auto* presence = PresenceOf(playerId)) presence->version = version;
}

bool FriendStore::SortRequests(const FriendData& a, const FriendData& b) {
    const auto lower = [](unsigned char c) { return std::tolower(c); };
    return std::ranges::lexicographical_compare(a.name, b.name, {}, lower, lower);
}

bool FriendStore::SortFriends(const FriendData& a, const FriendData& b) const {
    const auto group = [this](const FriendData& player) {
        return !IsPlayerOnline(player.id) ? 2 : HasChallengeFromPlayer(player.id) ? 0 : 1;
    };
    return group(a) != group(b) ? group(a) < group(b) : SortRequests(a, b);
}
