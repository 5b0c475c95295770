/*
 * Gives KV_RECORD the fields of the messages for friend links, invites, challenges and
 * leaderboards. Requests build on the authenticated base, answers on the common response base.
 */
#include "account/records/FriendServiceRecords.hpp"
#include "engine/core/Record.hpp"

// The same kind of presence record is called friendPresenceData in the answer to a friend link and
// presenceData in the answer to an accepted invite. Each list has to use the spelling of its own
// struct.
KV_RECORD(HandleFriendLinkRequest, AuthenticatedServerRequest, friendCode)
KV_RECORD(HandleFriendLinkResponse, BaseServerResponse, invalidPlayerCode, playerDoesntExist, alreadyFriends,
          friendListFull, otherFriendListFull, cantSelfFriend, friendData, hasPresenceData,
          friendPresenceData)
KV_RECORD(InviteFriendRequest, AuthenticatedServerRequest, playerCode)
KV_RECORD(InviteFriendResponse, BaseServerResponse, invalidPlayerCode, playerDoesntExist, alreadyFriends,
          hasPendingRequest, inviteListFull, otherInviteListFull, cantInviteSelf)
KV_RECORD(AcceptFriendInviteRequest, AuthenticatedServerRequest, friendId, accept)
KV_RECORD(AcceptFriendInviteResponse, BaseServerResponse, inviteDoesntExist, friendListFull,
          otherFriendListFull, hasPresenceData, presenceData)
KV_RECORD(RemoveFriendRequest, AuthenticatedServerRequest, friendId)
KV_RECORD(SendFriendChallengeRequest, AuthenticatedServerRequest, friendId, serverAddress, serverPort)
KV_RECORD(SendFriendChallengeResponse, BaseServerResponse, notFriends, notOnline, serverNotValid,
          differentVersion, createdChallenge, challengeData)
KV_RECORD(DeleteFriendChallengeRequest, AuthenticatedServerRequest, challengeId)
KV_RECORD(GetLBRResponse, BaseServerResponse, ourEntry, lbEntries, ourSeasonEntry, lbSeasonEntries,
          ourSocialEntry, lbSocialEntries)
