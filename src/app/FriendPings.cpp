/*
 * Asks the server at intervals who among the friends is present, and hands the answer first to the
 * player's lists, then to the hub's flags and the social page if they exist.
 */
#include "app/FriendPings.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/social/InnerScreenSocial.hpp"

constexpr float FRIEND_REFRESH_TIME = 10;   // seconds

static void OnFriendPing(FetchFriendsPresenceDataResponse& answer) {
    if (!answer.success) return;
    if (answer.refreshInvites) PlayerManager::UpdateFriendInvites(std::move(answer.invites));
    if (answer.refreshFriends) PlayerManager::UpdateFriends(std::move(answer.friends));
    if ((answer.refreshInvites || answer.refreshFriends) && ScreenMain::instance)
        ScreenMain::instance->RefreshNotifFlags();
    // The page is looked up when the answer comes, as it may have gone since the request.
    const auto& page = InnerScreenSocial::instance;
    if (!page) return;
    page->UpdateFriendPingData(answer.friendPingData);
    page->RefreshFriends();
}

void FriendPings::Tick(float dt) {
    // The timer runs on behind waiting requests, so an overdue ping leaves once none is left.
    friendRefreshTimer += dt;
    // A slow answer is waited for.
    if (friendRefreshTimer < FRIEND_REFRESH_TIME || KivApiServer::WaitingRequests() > 0) return;
    friendRefreshTimer = 0;
    KivApiServer::SendRequest<FetchFriendsPresenceDataResponse>(
        "friends/ping", Ptr<AuthenticatedServerRequest>::Make(), &OnFriendPing);
}
