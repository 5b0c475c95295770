#include "account/records/FriendServiceRecords.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("an invitation makes two players friends, and both games hear of it") {
    LocalServer local;
    const PlayerClientData ada = *local.LogIn().playerData, ben = *local.LogIn().playerData;
    const auto ping = [&](const PlayerClientData& player) {
        return local.Ask<FetchFriendsPresenceDataResponse>(
            "friends/ping", Json::Write(AskedBy<AuthenticatedServerRequest>(player)));
    };
    auto invite = AskedBy<InviteFriendRequest>(ada);
    const auto send = [&](const std::string& code) {
        invite.playerCode = code;
        return local.Ask<InviteFriendResponse>("friends/sendInvite", Json::Write(invite));
    };
    CHECK(send("NOBODY").playerDoesntExist);
    CHECK(send(ada.playerCode).cantInviteSelf);
    send(ben.playerCode);
    CHECK(send(ben.playerCode).hasPendingRequest);

    const auto asked = ping(ben);
    REQUIRE(asked.refreshInvites);
    REQUIRE(asked.invites.size() == 1);
    CHECK(asked.invites[0]->id == ada.id);
    CHECK(ping(ben).refreshInvites);   // the first answer may have got lost
    local.Dev("clock 60");
    CHECK_FALSE(ping(ben).refreshInvites);

    auto accept = AskedBy<AcceptFriendInviteRequest>(ben);
    accept.friendId = ada.id;
    accept.accept = true;
    local.Ask<AcceptFriendInviteResponse>("friends/acceptInvite", Json::Write(accept));
    const auto now = ping(ada);
    REQUIRE(now.friends.size() == 1);
    CHECK(now.friends[0]->id == ben.id);
    CHECK(now.friendPingData->presenceInfo[0]->online);
    local.Dev("clock 60");
    CHECK_FALSE(ping(ada).friendPingData->presenceInfo[0]->online);

    auto challenge = AskedBy<SendFriendChallengeRequest>(ada);
    challenge.friendId = ben.id;
    challenge.serverAddress = "127.0.0.1";
    challenge.serverPort = 1234;   // nobody waits for players there
    const auto ask = [&] {
        return local.Ask<SendFriendChallengeResponse>("friends/sendChallenge", Json::Write(challenge));
    };
    CHECK(ask().notOnline);
    ping(ben);
    CHECK(ask().serverNotValid);
    challenge.serverPort =
        local.Ask<GetServerListResponse>("game/getServers", "{}").serverData.matchMakingServers[1].serverPort;
    CHECK(ask().createdChallenge);
    CHECK(ping(ben).friendPingData->challenges.size() == 1);
}
