#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "platform/KivPlatform.hpp"

static std::vector<Ptr<FriendData>> WithType(std::vector<Ptr<FriendData>> list, eFriendSectionType type) {
    for (const auto& entry : list) entry->type = type;
    return list;
}

static auto Find(std::vector<Ptr<FriendData>>& list, uint32_t playerId) {
    return std::ranges::find_if(list, [playerId](auto& entry) { return entry->id == playerId; });
}

void PlayerManager::SetFriendData(const Ptr<PlayerFriendData>& friendData) {
    WithType(friendData->invites, eFriendSectionType::Request);
    WithType(friendData->friends, eFriendSectionType::Friend);
    playerData->friendData = friendData;
}

void PlayerManager::UpdateFriendInvites(std::vector<Ptr<FriendData>> invites) {
    playerData->friendData->invites = WithType(std::move(invites), eFriendSectionType::Request);
    ProcessAndCheckForNewRequests();
}

void PlayerManager::UpdateFriends(std::vector<Ptr<FriendData>> friends) {
    playerData->friendData->friends = WithType(std::move(friends), eFriendSectionType::Friend);
    ProcessAndCheckForNewFriends();
}

// Makes `known` the ids of the list, and marks that some are new. Whether anything changed.
static bool Notice(const std::vector<Ptr<FriendData>>& list, std::vector<uint32_t>& known, bool& hasNew) {
    std::vector<uint32_t> ids;
    for (const auto& entry : list) {
        ids.push_back(entry->id);
        hasNew |= !Contains(known, entry->id);
    }
    const bool changed = !std::ranges::is_permutation(ids, known);
    known = std::move(ids);
    return changed;
}

void PlayerManager::ProcessAndCheckForNewFriends() {
    DevicePersistentData& device = *persistentDeviceData;
    if (Notice(playerData->friendData->friends, device.cachedFriends, device.hasNewFriends)) device.Save();
}

void PlayerManager::ProcessAndCheckForNewRequests() {
    DevicePersistentData& device = *persistentDeviceData;
    if (Notice(playerData->friendData->invites, device.seenFriendInvites, device.hasNewRequests))
        device.Save();
}

void PlayerManager::AcceptInviteFromPlayer(uint32_t playerId) {
    auto& [invites, friends] = *playerData->friendData;
    const auto invite = Find(invites, playerId);
    if (invite == invites.end()) return;
    (*invite)->type = eFriendSectionType::Friend;
    friends.push_back(*invite);
    invites.erase(invite);
    persistentDeviceData->cachedFriends.push_back(playerId);   // no news to who has just agreed
    persistentDeviceData->Save();
}

void PlayerManager::RemoveInviteFromPlayer(uint32_t playerId) {
    auto& invites = playerData->friendData->invites;
    if (const auto invite = Find(invites, playerId); invite != invites.end()) invites.erase(invite);
    std::erase(persistentDeviceData->seenFriendInvites, playerId);
    persistentDeviceData->Save();
}

void PlayerManager::RemoveFriend(uint32_t playerId) {
    auto& friends = playerData->friendData->friends;
    if (const auto entry = Find(friends, playerId); entry != friends.end()) friends.erase(entry);
    std::erase(persistentDeviceData->cachedFriends, playerId);
    persistentDeviceData->Save();
}

Ptr<FriendData> PlayerManager::GetFriendDataForPlayer(uint32_t playerId) {
    if (!playerData) return nullptr;
    auto& friends = playerData->friendData->friends;
    const auto found = Find(friends, playerId);
    return found == friends.end() ? nullptr : *found;
}

std::string PlayerManager::GetFriendName(uint32_t playerId) {
    const auto found = GetFriendDataForPlayer(playerId);
    return found ? found->name : "";
}

void PlayerManager::ToggleFacebook(std::function<void()> onFinished) {
    if (facebookConnectFinished) return;
    facebookConnectFinished = [onFinished = std::move(onFinished)] { SafeInvoke(onFinished); };
    if (FacebookLinked()) {
        PlayerDataMediator::UnlinkFacebookAccount([](bool success) {
            if (success) *playerData->facebookData = {};
            EndFacebookToggle();
        });
        return;
    }
    KivPlatform::Instance().FacebookLogin(
        [](const std::string& facebookId) { BeginAttemptFacebookLink(facebookId); });
}

// Without an id, when the player has not logged in there, this ends at once.
void PlayerManager::BeginAttemptFacebookLink(const std::string& facebookId) {
    PlayerDataMediator::LinkFacebookAccount(
        [](bool success, bool platformIdInUse, const PlayerFacebookLink& link) {
            if (success && !platformIdInUse) LinkFacebook(*playerData, link);
            EndFacebookToggle();
        },
        facebookId);
}

void PlayerManager::EndFacebookToggle() { SafeInvoke(std::exchange(facebookConnectFinished, nullptr)); }

std::vector<Ptr<PlayerScheduledOfferData>> PlayerManager::GetActiveOffers() {
    std::vector<Ptr<PlayerScheduledOfferData>> active;
    const int64_t now = KivApiServer::CurrentUnixTime();
    std::ranges::copy_if(playerData->scheduledOfferData, std::back_inserter(active),
                         [now](auto& offer) { return offer->IsActive(now); });
    return active;
}

bool PlayerManager::HasNewScheduledOffers() {
    return persistentDeviceData && std::ranges::any_of(GetActiveOffers(), [](auto& offer) {
               return !persistentDeviceData->HasSeenScheduledOffer(*offer);
           });
}
