/*
 * Runs friend lists, invitations, presence and challenges between friends. A friendship is stored
 * on both accounts, so changes to it touch two players and the other account is saved explicitly.
 * Each ping notes in lastSeen when a player last asked, and IsOnline judges presence by that time.
 * Challenges live in the list owned by MatchServers. Sending one adds an entry there, the friend's
 * next ping delivers it, and pings also clear out those whose receiver has gone.
 */
#include "server/accounts/FriendService.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/matches/MatchServers.hpp"

constexpr int ONLINE_SECONDS = 25;   // since a game has asked: one question may get lost
// From a challenge until its challenger waits. A friend's game that asks in between would else hear of it 10 s later.
constexpr int64_t ON_THE_WAY_MS = 3000;

// Stored entries are snapshots of a player at one moment. ListsOf uses only their id and type and
// describes the player anew, so a stale name or trophy count in storage does no harm.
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

// One side is enough to look at, because Befriend and friends/removeFriend change both lists
// together.
static bool AreFriends(const Account& account, uint32_t id) {
    return Find(account.player.friendData->friends, &FriendData::id, id) != nullptr;
}
static bool IsFull(const Account& account) {
    return int(account.player.friendData->friends.size()) >= DefManager::globalGameDefs->maxFriends;
}

// Invitations are removed in both directions, so two players who invited each other are left with
// none open. Limits and existing friendships are not checked and nothing is saved here; that is up
// to the caller.
static void Befriend(Account& a, Account& b) {
    for (const auto& [account, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        PlayerFriendData& lists = *account->player.friendData;
        Remove(lists.invites, other->player.id);
        lists.friends.push_back(Describe(other->player, eFriendSectionType::Friend));
    }
}

FriendService::FriendService(AccountStore& accounts, const ServerClock& clock, MatchServers& matches)
    : accounts(accounts), clock(clock), matches(matches) {}

void FriendService::AddTo(Api& api) {
    api.AddForPlayer<AuthenticatedServerRequest, FetchFriendsPresenceDataResponse>(
        "friends/ping", [this](Account& account, auto&, auto& response) {
            const auto lists = ListsOf(account.player);
            response.friendPingData = Ping(account.player);
            // Both lists are sent in full with each ping, so the game is told to refresh them each
            // time.
            response.refreshFriends = response.refreshInvites = true;
            response.friends = lists->friends;
            response.invites = lists->invites;
        });
    AddLists(api);
    AddChallenges(api);
    AddDeveloperWords(api);
}

// The stored lists in sent are replaced by fresh descriptions, and the player counts as online
// from here on.
void FriendService::Greet(PlayerClientData& sent) {
    sent.friendPingData = Ping(sent);
    sent.friendData = ListsOf(sent);
}

bool FriendService::IsOnline(uint32_t playerId) const {
    const auto time = lastSeen.find(playerId);
    // The difference is taken without its sign because the challenge control sets times in the
    // future. A player who was not seen yet is offline.
    return time != lastSeen.end() && std::abs(clock.UnixSeconds() - time->second) <= ONLINE_SECONDS;
}

Ptr<FriendPresenceData> FriendService::PresenceOf(uint32_t playerId) const {
    return Ptr<FriendPresenceData>::Make(FriendPresenceData{.id = playerId,
                                                            .online = IsOnline(playerId),
                                                            .version = API_VERSION,
                                                            .inBattle = matches.Games().IsPlaying(playerId)});
}

// Entries whose account cannot be found are left out of the answer but stay in storage.
Ptr<PlayerFriendData> FriendService::ListsOf(const PlayerClientData& player) {
    const auto today = [this](const std::vector<Ptr<FriendData>>& stored) {
        std::vector<Ptr<FriendData>> list;
        for (const auto& entry : stored)
            if (const auto other = accounts.Find(entry->id))
                list.push_back(Describe(other->player, entry->type));
        return list;
    };
    return Ptr<PlayerFriendData>::Make(
        PlayerFriendData{today(player.friendData->invites), today(player.friendData->friends)});
}

Ptr<FriendListPingData> FriendService::Ping(const PlayerClientData& player) {
    // This comes before the cleanup below. A player who returns after a longer pause would
    // otherwise still count as offline, and the challenges waiting for them would be erased just
    // before they are read.
    lastSeen[player.id] = clock.UnixSeconds();
    // Who waits for somebody who has gone hears of it.
    auto& challenges = matches.Challenges();
    // The cleanup covers the challenges of all players, so anybody's ping can end a wait for a
    // friend who has left.
    std::erase_if(challenges, [this](auto& challenge) { return !IsOnline(challenge.data->challengeeId); });
    auto ping = Ptr<FriendListPingData>::Make();
    for (const auto& entry : player.friendData->friends) ping->presenceInfo.push_back(PresenceOf(entry->id));
    // Only challenges sent to this player are passed on, and only while matches.IsThere confirms
    // them.
    for (const auto& challenge : challenges)
        if (challenge.data->challengeeId == player.id && matches.IsThere(challenge))
            ping->challenges.push_back(challenge.data);
    return ping;
}

// Ids grow with the clock but do not repeat within a second: after 1000, a challenge at second
// 1000 gets 1001, and one at second 1050 gets 1050.
Ptr<FriendChallengeData> FriendService::Challenge(uint32_t challengerId, uint32_t challengeeId, int port) {
    // Games remember the ids that they have used up, also while this server is started anew.
    lastChallengeId = std::max(lastChallengeId + 1, uint32_t(clock.UnixSeconds()));
    const FriendChallengeData data{.id = lastChallengeId,
                                   .challengerId = challengerId,
                                   .challengeeId = challengeeId,
                                   .serverAddress = MatchPort::ADDRESS,
                                   .serverPort = uint16_t(port)};
    // The time limit is in milliseconds, unlike lastSeen, which is in seconds. The data returned
    // is that of the entry in the list.
    return matches.Challenges()
        .emplace_back(Ptr<FriendChallengeData>::Make(data), clock.Ms() + ON_THE_WAY_MS)
        .data;
}

void FriendService::AddLists(Api& api) {
    // Who opens a friend's link wants to be a friend: nobody is asked again.
    api.AddForPlayer<HandleFriendLinkRequest, HandleFriendLinkResponse>(
        "friends/handleFriendLink", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.FindByPlayerCode(request.friendCode);
            // Every reason is worked out even if an earlier one already refuses, so the game can
            // tell the player all that stands in the way.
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
                // The other account is not the one that made the request, so its changed lists are
                // saved here.
                accounts.Save(other);
                response.hasPresenceData = true;
                response.friendPresenceData = PresenceOf(other->player.id);
            }
            // The lists are sent after a refusal too.
            response.friendData = ListsOf(account.player);
        });
    api.AddForPlayer<InviteFriendRequest, InviteFriendResponse>(
        "friends/sendInvite", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.FindByPlayerCode(request.playerCode);
            response.invalidPlayerCode = request.playerCode.empty();
            response.playerDoesntExist = !other;
            // The checks below read the other player's lists and need an account to look at.
            if (!other) return;
            auto& invites = other->player.friendData->invites;
            response.cantInviteSelf = other.get() == &account;
            // A successful invitation sets no flag of its own. The game knows it from all of these
            // being false.
            response.alreadyFriends = AreFriends(account, other->player.id);
            response.hasPendingRequest = Find(invites, &FriendData::id, account.player.id) != nullptr;
            // This looks at the sender's list of friends, not at invitations: who has no room for
            // a friend cannot ask for one.
            response.inviteListFull = IsFull(account);
            response.otherInviteListFull =
                int(invites.size()) >= DefManager::globalGameDefs->maxFriendInvites;
            if (response.cantInviteSelf || response.alreadyFriends || response.hasPendingRequest ||
                response.inviteListFull || response.otherInviteListFull)
                return;
            // The entry describes the sender and goes into the receiver's list, where
            // friends/acceptInvite looks for it by the sender's id.
            invites.push_back(Describe(account.player, eFriendSectionType::Request));
            accounts.Save(other);
        });
    api.AddForPlayer<AcceptFriendInviteRequest, AcceptFriendInviteResponse>(
        "friends/acceptInvite", [this](Account& account, auto& request, auto& response) {
            auto& invites = account.player.friendData->invites;
            const auto other = accounts.Find(request.friendId);
            // Else both have asked, and the other one was first.
            if (!AreFriends(account, request.friendId)) {
                response.inviteDoesntExist = !other || !Find(invites, &FriendData::id, request.friendId);
                // Full lists matter only when accepting. Declining works with a full list, so old
                // requests can still be cleared.
                response.friendListFull = request.accept && IsFull(account);
                response.otherFriendListFull = request.accept && other && IsFull(*other);
                if (response.inviteDoesntExist || response.friendListFull || response.otherFriendListFull)
                    return;
                // The invitation is used up by either answer, so it goes before accept is looked
                // at.
                Remove(invites, request.friendId);
                // A declined request ends here without presence data, since the two are not
                // friends.
                if (!request.accept) return;
                Befriend(account, *other);
                accounts.Save(other);
            }
            // This is also reached when the two were friends already, so accepting twice is
            // answered like the first time.
            response.hasPresenceData = true;
            response.presenceData = PresenceOf(request.friendId);
        });
    api.AddForPlayer<RemoveFriendRequest, BaseServerResponse>(
        "friends/removeFriend", [this](Account& account, auto& request, auto& response) {
            const auto other = accounts.Find(request.friendId);
            response.success = other && AreFriends(account, request.friendId);
            if (!response.success) return;
            // Open challenges between the two go in either direction, whoever sent them. Those
            // with other friends stay.
            std::erase_if(matches.Challenges(), [&](auto& challenge) {
                return challenge.FriendOf(account.player.id) == request.friendId;
            });
            // Both lists have to lose the entry, or AreFriends would answer differently depending
            // on who asks.
            Remove(account.player.friendData->friends, request.friendId);
            Remove(other->player.friendData->friends, account.player.id);
            accounts.Save(other);
        });
}

void FriendService::AddChallenges(Api& api) {
    api.AddForPlayer<SendFriendChallengeRequest, SendFriendChallengeResponse>(
        "friends/sendChallenge", [this](Account& account, auto& request, auto& response) {
            response.notFriends = !AreFriends(account, request.friendId);
            response.notOnline = !IsOnline(request.friendId);
            // Address and port come from the game and are passed on to the friend, so only this
            // server's address with one of its matchmaking ports is accepted.
            response.serverNotValid = request.serverAddress != MatchPort::ADDRESS ||
                                      !Contains(matches.MatchmakingPorts(), request.serverPort);
            if (response.notFriends || response.notOnline || response.serverNotValid) return;
            response.createdChallenge = true;
            response.challengeData = Challenge(account.player.id, request.friendId, request.serverPort);
        });
    api.AddForPlayer<DeleteFriendChallengeRequest, BaseServerResponse>(
        "friends/deleteChallenge", [this](Account& account, auto& request, auto&) {
            auto& challenges = matches.Challenges();
            const auto given = std::ranges::find_if(
                challenges, [&](auto& challenge) { return challenge.data->id == request.challengeId; });
            // The challenge may have been cleared by a ping in the meantime, so an unknown id is
            // simply ignored.
            if (given == challenges.end()) return;
            // The challenger only marks the entry as given up, while the receiver removes it. The
            // mark has to be set first, because given no longer points to anything after the
            // erase.
            if (given->data->challengerId == account.player.id) given->isGivenUp = true;
            if (given->data->challengeeId == account.player.id) challenges.erase(given);
        });
}

void FriendService::AddDeveloperWords(Api& api) {
    api.Controls().Add("challenge", "ID FRIEND: as if that player had challenged a friend who is there",
                       [this](const DevControls::Words& words) {
                           // The first word is the command itself, so two ids make three words.
                           // The account control below is handed its words without the command and
                           // expects two.
                           if (words.size() != 3) return HttpAnswer{.status = 400};
                           const uint32_t challenger = DevControls::Number<uint32_t>(words[1]),
                                          challengee = DevControls::Number<uint32_t>(words[2]);
                           // With a window of 25 seconds to either side, a time 25 seconds ahead
                           // keeps the friend online for 50 seconds without a ping.
                           lastSeen[challengee] = clock.UnixSeconds() + ONLINE_SECONDS;   // and stays a while
                           // IsOnline and AreFriends are not asked here, so any two ids will do.
                           // The challenge goes to the first matchmaking port.
                           return HttpAnswer{.body = Json::Write(*Challenge(challenger, challengee,
                                                                            matches.MatchmakingPorts()[0]))};
                       });
    api.AddAccountControl(
        "friends", "FRIENDS REQUESTS: so many of the other accounts become friends, and so many ask to",
        [this](Account& account, const DevControls::Words& words) {
            if (words.size() != 2) return false;
            int friends = DevControls::Number(words[0]), requests = DevControls::Number(words[1]);
            for (const auto& other : accounts.All()) {
                // Existing friends are skipped and do not count towards the number asked for.
                if (other.get() == &account || AreFriends(account, other->player.id)) continue;
                // Both counters go on below 0 once they are used up: with 2 friends wanted, the
                // third account finds 0, leaves -1 and falls through to the requests.
                if (friends-- > 0)
                    Befriend(account, *other);
                else if (requests-- > 0)
                    account.player.friendData->invites.push_back(
                        Describe(other->player, eFriendSectionType::Request));
                accounts.Save(other);
            }
            // False means that there were too few other accounts. The friends and requests made
            // until then remain.
            return friends <= 0 && requests <= 0;
        });
}
