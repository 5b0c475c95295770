/*
 * Requests that link, invite, accept, remove or challenge a friend, with their answers, and the
 * answer that fills the leaderboards. Refusals come as separate flags which all start as false, so
 * that a screen can name the exact reason. Records inside the answers are made in advance and can
 * be read without a null check.
 */
#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/FriendRecords.hpp"

// Friends, and where the player stands among all.

struct HandleFriendLinkRequest : AuthenticatedServerRequest {
    std::string friendCode;
};
struct HandleFriendLinkResponse : BaseServerResponse {
    bool invalidPlayerCode = false;
    bool playerDoesntExist = false;
    bool alreadyFriends = false;
    bool friendListFull = false;
    bool otherFriendListFull = false;
    bool cantSelfFriend = false;
    Ptr<PlayerFriendData> friendData = Ptr<PlayerFriendData>::Make();
    // Ask this before reading the presence: the pointer below is set from the start, so testing it
    // for null tells nothing.
    bool hasPresenceData = false;
    Ptr<FriendPresenceData> friendPresenceData = Ptr<FriendPresenceData>::Make();
};

struct InviteFriendRequest : AuthenticatedServerRequest {
    std::string playerCode;
};
struct InviteFriendResponse : BaseServerResponse {
    bool invalidPlayerCode = false;
    bool playerDoesntExist = false;
    bool alreadyFriends = false;
    bool hasPendingRequest = false;
    bool inviteListFull = false;   // the player's own list of friends
    bool otherInviteListFull = false;
    bool cantInviteSelf = false;
};

struct AcceptFriendInviteRequest : AuthenticatedServerRequest {
    uint32_t friendId = 0;
    // One request serves both replies; left alone, it declines.
    bool accept = false;
};
struct AcceptFriendInviteResponse : BaseServerResponse {
    bool inviteDoesntExist = false;
    bool friendListFull = false;
    bool otherFriendListFull = false;
    // As with a friend link, this flag and not the pointer says whether presence came along.
    bool hasPresenceData = false;
    Ptr<FriendPresenceData> presenceData = Ptr<FriendPresenceData>::Make();
};

struct RemoveFriendRequest : AuthenticatedServerRequest {
    uint32_t friendId = 0;
};

struct SendFriendChallengeRequest : AuthenticatedServerRequest {
    uint32_t friendId = 0;
    std::string serverAddress;   // of the matchmaking server nearest to the player
    // An int here, while the challenge that comes back keeps its port in 16 bits.
    int serverPort = 0;
};
struct SendFriendChallengeResponse : BaseServerResponse {
    bool notFriends = false;
    bool notOnline = false;
    bool serverNotValid = false;
    bool differentVersion = false;
    // The positive sign that a challenge exists; challengeData is an empty record until one is
    // read.
    bool createdChallenge = false;
    Ptr<FriendChallengeData> challengeData = Ptr<FriendChallengeData>::Make();
};

struct DeleteFriendChallengeRequest : AuthenticatedServerRequest {
    uint32_t challengeId = 0;
};

struct GetLBRResponse : BaseServerResponse {
    // Each board is a pair: the player's own entry and the list. An own entry that was not filled
    // has rank 0.
    Ptr<LBEntry> ourEntry = Ptr<LBEntry>::Make();
    std::vector<Ptr<LBEntry>> lbEntries;
    Ptr<LBEntry> ourSeasonEntry = Ptr<LBEntry>::Make();
    std::vector<Ptr<LBEntry>> lbSeasonEntries;
    Ptr<LBEntry> ourSocialEntry = Ptr<LBEntry>::Make();
    std::vector<Ptr<LBEntry>> lbSocialEntries;   // friends
};
