#include "server/accounts/FriendService.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "core/ListExtensions.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/Records.hpp"
#include "server/matches/MatchPort.hpp"

constexpr int RECENT_SECONDS = 25;   // two questions may get lost
constexpr size_t MAX_FRIENDS = 50;
constexpr size_t MAX_INVITES = 10;
constexpr size_t LEADERBOARD_ROWS = 100;

static Ptr<FriendData> Describe(const PlayerClientData& player, eFriendSectionType type) {
    return Ptr<FriendData>::Make(FriendData{.type = type,
                                            .id = player.id,
                                            .name = player.name,
                                            .trophies = int(player.trophies),
                                            .profileIconId = player.profileIconId,
                                            .facebookId = player.facebookData->facebookId});
}

static void Remove(std::vector<Ptr<FriendData>>& list, uint32_t id) {
    std::erase_if(list, [id](auto& entry) { return entry->id == id; });
}

static bool AreFriends(const Account& account, uint32_t id) {
    return Find(account.player.friendData->friends, &FriendData::id, id) != nullptr;
}
static bool IsFull(const Account& account) {
    return account.player.friendData->friends.size() >= MAX_FRIENDS;
}

void FriendService::AddTo(Api& api) {
    api.AddForPlayer<AuthenticatedServerRequest, FetchFriendsPresenceDataResponse>(
        "friends/ping", [this](Account& account, auto&, auto& response) {
            const PlayerFriendData& lists = *account.player.friendData;
            lastSeen[account.player.id] = clock.UnixSeconds();
            for (const auto& entry : lists.friends)
                response.friendPingData->presenceInfo.push_back(PresenceOf(entry->id));
            for (const auto& challenge : challenges)
                if (challenge->challengerId == account.player.id ||
                    challenge->challengeeId == account.player.id)
                    response.friendPingData->challenges.push_back(challenge);
            if (!IsRecent(lastChanged, account.player.id)) return;
            response.refreshFriends = response.refreshInvites = true;
            response.friends = lists.friends;
            response.invites = lists.invites;
        });
    AddLists(api);
    AddChallenges(api);
    AddLeaderboard(api);
}

bool FriendService::IsRecent(const std::unordered_map<uint32_t, int64_t>& times, uint32_t playerId) const {
    const auto time = times.find(playerId);
    return time != times.end() && clock.UnixSeconds() - time->second <= RECENT_SECONDS;
}

Ptr<FriendPresenceData> FriendService::PresenceOf(uint32_t playerId) const {
    return Ptr<FriendPresenceData>::Make(
        FriendPresenceData{.id = playerId, .online = IsRecent(lastSeen, playerId), .version = API_VERSION});
}

void FriendService::Changed(const Ptr<Account>& other) {
    accounts.Save(other);
    lastChanged[other->player.id] = clock.UnixSeconds();
}

void FriendService::Befriend(Account& a, Account& b) {
    for (const auto& [account, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        PlayerFriendData& lists = *account->player.friendData;
        Remove(lists.invites, other->player.id);
        lists.friends.push_back(Describe(other->player, eFriendSectionType::Friend));
    }
}

void FriendService::AddLists(Api& api) {
    // Who opens a friend's link wants to be a friend: nobody is asked again.
    api.AddForPlayer<HandleFriendLinkRequest, HandleFriendLinkResponse>(
        "friends/handleFriendLink", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.FindByPlayerCode(request.friendCode);
            response.invalidPlayerCode = request.friendCode.empty();
            response.playerDoesntExist = !other;
            response.cantSelfFriend = other && other.get() == &account;
            response.alreadyFriends = other && AreFriends(account, other->player.id);
            response.friendListFull = IsFull(account);
            response.otherFriendListFull = other && IsFull(*other);
            const bool refused = !other || response.cantSelfFriend || response.alreadyFriends ||
                                 response.friendListFull || response.otherFriendListFull;
            if (!refused) {
                Befriend(account, *other);
                Changed(other);
                response.hasPresenceData = true;
                response.friendPresenceData = PresenceOf(other->player.id);
            }
            response.friendData = account.player.friendData;
        });
    api.AddForPlayer<InviteFriendRequest, InviteFriendResponse>(
        "friends/sendInvite", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.FindByPlayerCode(request.playerCode);
            response.invalidPlayerCode = request.playerCode.empty();
            response.playerDoesntExist = !other;
            if (!other) return;
            auto& invites = other->player.friendData->invites;
            response.cantInviteSelf = other.get() == &account;
            response.alreadyFriends = AreFriends(account, other->player.id);
            response.hasPendingRequest = Find(invites, &FriendData::id, account.player.id) != nullptr;
            response.inviteListFull = invites.size() >= MAX_INVITES;
            if (response.cantInviteSelf || response.alreadyFriends || response.hasPendingRequest ||
                response.inviteListFull)
                return;
            invites.push_back(Describe(account.player, eFriendSectionType::Request));
            Changed(other);
        });
    api.AddForPlayer<AcceptFriendInviteRequest, AcceptFriendInviteResponse>(
        "friends/acceptInvite", [this](Account& account, auto& request, auto& response) {
            auto& invites = account.player.friendData->invites;
            const auto other = accounts.Find(request.friendId);
            response.inviteDoesntExist = !other || !Find(invites, &FriendData::id, request.friendId);
            response.friendListFull = request.accept && IsFull(account);
            response.otherFriendListFull = request.accept && other && IsFull(*other);
            if (response.inviteDoesntExist || response.friendListFull || response.otherFriendListFull) return;
            Remove(invites, request.friendId);
            if (!request.accept) return;
            Befriend(account, *other);
            Changed(other);
            response.hasPresenceData = true;
            response.presenceData = PresenceOf(request.friendId);
        });
    api.AddForPlayer<RemoveFriendRequest, BaseServerResponse>(
        "friends/removeFriend", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.Find(request.friendId);
            response.success = other && AreFriends(account, request.friendId);
            if (!response.success) return;
            Remove(account.player.friendData->friends, request.friendId);
            Remove(other->player.friendData->friends, account.player.id);
            Changed(other);
        });
}

void FriendService::AddChallenges(Api& api) {
    api.AddForPlayer<SendFriendChallengeRequest, SendFriendChallengeResponse>(
        "friends/sendChallenge", [this](Account& account, auto& request, auto& response) {
            response.notFriends = !AreFriends(account, request.friendId);
            response.notOnline = !IsRecent(lastSeen, request.friendId);
            response.serverNotValid = request.serverAddress != MatchPort::ADDRESS ||
                                      !Contains(matchmakingPorts, request.serverPort);
            if (response.notFriends || response.notOnline || response.serverNotValid) return;
            std::erase_if(challenges, [&](auto& last) { return last->challengerId == account.player.id; });
            response.createdChallenge = true;
            response.challengeData = Ptr<FriendChallengeData>::Make(
                FriendChallengeData{.id = ++lastChallengeId,
                                    .challengerId = account.player.id,
                                    .challengeeId = request.friendId,
                                    .serverAddress = request.serverAddress,
                                    .serverPort = uint16_t(request.serverPort)});
            challenges.push_back(response.challengeData);
        });
    api.AddForPlayer<DeleteFriendChallengeRequest, BaseServerResponse>(
        "friends/deleteChallenge", [this](Account& account, auto& request, auto&) {
            std::erase_if(challenges, [&](auto& challenge) {
                return challenge->id == request.challengeId &&
                       (challenge->challengerId == account.player.id ||
                        challenge->challengeeId == account.player.id);
            });
        });
}

// The best of them, the first one with rank 1, and the row of the player who asks.
static std::vector<Ptr<LBEntry>> Rank(std::vector<Ptr<LBEntry>> entries, uint32_t playerId,
                                      Ptr<LBEntry>& own) {
    std::ranges::stable_sort(entries, [](auto& a, auto& b) { return a->score > b->score; });
    for (size_t i = 0; i < entries.size(); ++i) {
        entries[i]->rank = entries[i]->rowId = int(i) + 1;
        if (entries[i]->playerId == playerId) own = entries[i];
    }
    entries.resize(std::min(entries.size(), LEADERBOARD_ROWS));
    return entries;
}

void FriendService::AddLeaderboard(Api& api) {
    api.AddForPlayer<AuthenticatedServerRequest, GetLBResponse>(
        "leaderboard/getLeaderboardData", [this](Account& account, auto&, auto& response) {
            std::vector<Ptr<LBEntry>> all, season, friends;
            for (const auto& other : accounts.All()) {
                const PlayerClientData& player = other->player;
                const auto entry = [&](int64_t score) {
                    auto row = Ptr<LBEntry>::Make(player.name, 0, int(score), player.profileIconId,
                                                  player.facebookData->facebookId);
                    row->playerId = player.id;
                    return row;
                };
                all.push_back(entry(player.trophies));
                season.push_back(entry(player.seasonInst->totalSp));
                if (player.id == account.player.id || AreFriends(account, player.id))
                    friends.push_back(entry(player.trophies));
            }
            const uint32_t id = account.player.id;
            response.lbEntries = Rank(std::move(all), id, response.ourEntry);
            response.lbSeasonEntries = Rank(std::move(season), id, response.ourSeasonEntry);
            response.lbSocialEntries = Rank(std::move(friends), id, response.ourSocialEntry);
        });
}
