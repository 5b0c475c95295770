/*
 * Keeps the player's social state: friends and invites, the Facebook link and the scheduled offers
 * on show. The account's lists live in playerData, while persistentDeviceData remembers which ids
 * this device already knows; comparing the two tells what is new. The Update methods store a whole
 * list and then run that comparison, whereas SetFriendData only stores. Accepting or removing a
 * single player changes both sides and saves the device at once. Linking Facebook runs through a
 * chain of callbacks that ends in EndFacebookToggle.
 */
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"
#include "core/CallbackExtensions.hpp"
#include "platform/KivPlatform.hpp"

// The list is a copy, but its pointers lead to the same entries, so the type is set for each
// holder of them. That is why SetFriendData can ignore the returned list.
static std::vector<Ptr<FriendData>> WithType(std::vector<Ptr<FriendData>> list, eFriendSectionType type) {
    for (const auto& entry : list) entry->type = type;
    return list;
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

// Whether any of them was no longer in the list.
static bool ForgetGone(std::vector<uint32_t>& known, std::vector<Ptr<FriendData>>& list) {
    // An id is dropped once nobody in the list has it, so a player who leaves and comes back later
    // counts as new again.
    return std::erase_if(known, [&](uint32_t id) { return !Find(list, &FriendData::id, id); }) > 0;
}

// With 3 and 5 cached and a list of 5 and 8, 3 is forgotten, 8 is added and hasNewFriends is set.
// Had only 3 gone, the device would be saved without news. One save at the end covers all changes,
// and an unchanged list costs none.
void PlayerManager::ProcessAndCheckForNewFriends() {
    DevicePersistentData& device = *persistentDeviceData;
    auto& friends = playerData->friendData->friends;
    bool changed = ForgetGone(device.cachedFriends, friends);
    for (const auto& entry : friends) {
        if (device.IsFriendsWith(entry->id)) continue;
        device.AddCachedFriend(entry->id);
        device.hasNewFriends = changed = true;
    }
    if (changed) device.Save();
}

void PlayerManager::ProcessAndCheckForNewRequests() {
    DevicePersistentData& device = *persistentDeviceData;
    auto& invites = playerData->friendData->invites;
    bool changed = ForgetGone(device.seenFriendInvites, invites);
    for (const auto& invite : invites) {
        if (device.HasSeenFriendInviteFrom(invite->id)) continue;
        device.AddNewFriendInvite(invite->id);
        device.hasNewRequests = changed = true;
    }
    if (changed) device.Save();
}

void PlayerManager::AcceptInviteFromPlayer(uint32_t playerId) {
    auto& [invites, friends] = *playerData->friendData;
    // Holds its own pointer to the entry, which therefore outlives the erase below and can be
    // compared safely while the list shifts.
    const auto invite = Find(invites, &FriendData::id, playerId);
    if (!invite) return;
    invite->type = eFriendSectionType::Friend;
    friends.push_back(invite);
    std::erase(invites, invite);
    persistentDeviceData->AddCachedFriend(playerId);   // no news to who has just agreed
    persistentDeviceData->Save();
}

void PlayerManager::RemoveInviteFromPlayer(uint32_t playerId) {
    auto& invites = playerData->friendData->invites;
    // For an unknown id Find gives null, which matches no entry, so the list stays as it is. The
    // device is told and saved in either case.
    std::erase(invites, Find(invites, &FriendData::id, playerId));
    persistentDeviceData->RemoveInviteFromFriend(playerId);
    persistentDeviceData->Save();
}

void PlayerManager::RemoveFriend(uint32_t playerId) {
    auto& friends = playerData->friendData->friends;
    std::erase(friends, Find(friends, &FriendData::id, playerId));
    persistentDeviceData->RemoveCachedFriend(playerId);
    persistentDeviceData->Save();
}

// Null for a stranger as well as before playerData exists. Invites are not searched.
Ptr<FriendData> PlayerManager::GetFriendDataForPlayer(uint32_t playerId) {
    return playerData ? Find(playerData->friendData->friends, &FriendData::id, playerId) : nullptr;
}

std::string PlayerManager::GetFriendName(uint32_t playerId) {
    const auto found = GetFriendDataForPlayer(playerId);
    return found ? found->name : "";
}

bool PlayerManager::FacebookLinked() { return playerData->facebookData->IsPresent(); }
bool PlayerManager::IsConnectedWithPlatformAccount() { return playerData->connectedWithPlatform; }
void PlayerManager::IsConnectedWithPlatformAccount(bool isSo) { playerData->connectedWithPlatform = isSo; }

void PlayerManager::ToggleFacebook(std::function<void()> onFinished) {
    // A filled facebookConnectFinished means that a toggle is under way. A second call is then
    // dropped together with its onFinished, which will not be called.
    if (facebookConnectFinished) return;
    // The wrapper is never empty, even if onFinished is, so the check above also works for callers
    // that pass no callback.
    facebookConnectFinished = [onFinished = std::move(onFinished)] { SafeInvoke(onFinished); };
    if (FacebookLinked())
        PlayerDataMediator::UnlinkFacebookAccount([](bool) { EndFacebookToggle(); });
    else
        KivPlatform::Instance().FacebookLogin("public_profile", &FacebookAuthCallback);
}

void PlayerManager::FacebookAuthCallback(const std::string& userId) {
    // Without a user id there is nothing to link, but the toggle must still end, or later ones
    // would be refused.
    userId.empty() ? EndFacebookToggle() : BeginAttemptFacebookLink(userId);
}

void PlayerManager::BeginAttemptFacebookLink(const std::string& facebookId) {
    PlayerDataMediator::LinkFacebookAccount([](auto...) { EndFacebookToggle(); }, facebookId);
}

// The callback is taken out before it runs, so it may itself start another toggle.
void PlayerManager::EndFacebookToggle() { SafeInvoke(std::exchange(facebookConnectFinished, nullptr)); }

std::vector<Ptr<PlayerScheduledOfferData>> PlayerManager::GetActiveOffers() {
    std::vector<Ptr<PlayerScheduledOfferData>> active;
    // Read once, so that the offers are judged by the same moment.
    const int64_t now = KivApiServer::CurrentUnixTime();
    std::ranges::copy_if(playerData->scheduledOfferData, std::back_inserter(active),
                         [now](auto& offer) { return offer->IsActive(now); });
    return active;
}

bool PlayerManager::HasNewScheduledOffers() {
    // Without device data nothing counts as new, and the offers are not even gathered.
    return persistentDeviceData && std::ranges::any_of(GetActiveOffers(), [](auto& offer) {
               return !persistentDeviceData->HasSeenScheduledOffer(*offer);
           });
}
