/*
 * Plays through what players do with each other and with their profiles: invitations, friendships,
 * presence, challenges, names, pictures and the season's board. Requests go to one LocalServer per
 * case, in the name of players who logged in there, while Dev commands move the clock or write
 * into accounts by number. Accounts are numbered in the order they are made, so the first login of
 * an empty server is account 1. The steps of a case build on each other, and many checks depend on
 * who pinged last and at what time.
 */
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "definitions/DefinitionDate.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

TEST_CASE("an invitation makes two players friends, and both games hear of it") {
    LocalServer local;
    const PlayerClientData ada = *local.LogIn().playerData, ben = *local.LogIn().playerData;
    // A ping does two things: it fetches news, and it is the sign of life by which the server
    // takes the player for online. Adding or moving a ping therefore changes the presence checks
    // further down.
    const auto ping = [&](const PlayerClientData& player) {
        return local.Ask<FetchFriendsPresenceDataResponse>(
            "friends/ping", Json::Write(AskedBy<AuthenticatedServerRequest>(player)));
    };
    // The lambda below holds this request by reference, so assigning a new one to it later changes
    // who is asking.
    auto invite = AskedBy<InviteFriendRequest>(ada);
    const auto send = [&](const std::string& code) {
        invite.playerCode = code;
        return local.Ask<InviteFriendResponse>("friends/sendInvite", Json::Write(invite));
    };
    CHECK(send("NOBODY").playerDoesntExist);
    CHECK(send(ada.playerCode).cantInviteSelf);
    // Not checked here; the repeated invitation on the next line proves that this one was stored.
    send(ben.playerCode);
    CHECK(send(ben.playerCode).hasPendingRequest);

    const auto asked = ping(ben);
    REQUIRE(asked.refreshInvites);
    REQUIRE(asked.invites.size() == 1);
    CHECK(asked.invites[0]->id == ada.id);
    auto view = AskedBy<ViewPlayerProfileRequest>(ada);
    view.otherPlayerId = ben.id;
    CHECK(local.Ask<ViewPlayerProfileResponse>("player/viewPlayer", Json::Write(view))
              .profileData->hasPendingInvite);
    local.Dev("clock 600");   // a game that was away hears it too, with the name of today
    // Renamed after the invitation was sent: the invitation must show the name at the time of the
    // ping, not the one it was sent under.
    local.Dev(R"(account 1 {"name": "Ada"})");
    CHECK(ping(ben).invites.at(0)->name == "Ada");

    invite = AskedBy<InviteFriendRequest>(ben);   // both ask, and both agree
    send(ada.playerCode);
    // Both invitations cross, so the first acceptance already makes the friendship. The second
    // must still be answered as a success, and must not enter the friend twice.
    for (const auto& [player, other] : {std::pair(&ben, &ada), std::pair(&ada, &ben)}) {
        auto accept = AskedBy<AcceptFriendInviteRequest>(*player);
        accept.friendId = other->id;
        accept.accept = true;
        const auto answer =
            local.Ask<AcceptFriendInviteResponse>("friends/acceptInvite", Json::Write(accept));
        CHECK_FALSE(answer.inviteDoesntExist);
        CHECK(answer.hasPresenceData);
    }
    const auto now = ping(ada);
    REQUIRE(now.friends.size() == 1);
    CHECK(now.friends[0]->id == ben.id);
    CHECK(now.friendPingData->presenceInfo[0]->online);
    // First Ben's ping is a minute old; then the clock goes back an hour, so his ping lies in the
    // future. A negative age must not count as recent.
    for (const char* set : {"clock 60", "clock -3600"}) {   // which is no sign of life either
        ping(ben);
        local.Dev(set);
        CHECK_FALSE(ping(ada).friendPingData->presenceInfo[0]->online);
    }

    auto challenge = AskedBy<SendFriendChallengeRequest>(ada);
    challenge.friendId = ben.id;
    challenge.serverAddress = "127.0.0.1";
    challenge.serverPort = 1234;   // nobody waits for players there
    const auto ask = [&] {
        return local.Ask<SendFriendChallengeResponse>("friends/sendChallenge", Json::Write(challenge));
    };
    // Ben's last ping still lies an hour ahead of the clock, which makes him offline until he
    // pings again.
    CHECK(ask().notOnline);
    ping(ben);
    CHECK(ask().serverNotValid);
    // A port from the server's own list is accepted, where the invented one was refused.
    challenge.serverPort =
        local.Ask<GetServerListResponse>("game/getServers", "{}").serverData.matchMakingServers[1].serverPort;
    // Sender and receiver can each withdraw the challenge. The round for Ben asks again, as the
    // one for Ada has removed the first.
    for (const PlayerClientData* player : {&ada, &ben}) {   // who backs out before both have met
        auto end = AskedBy<DeleteFriendChallengeRequest>(*player);
        end.challengeId = ask().challengeData->id;
        CHECK(ping(ben).friendPingData->challenges.size() == 1);
        local.Ask<BaseServerResponse>("friends/deleteChallenge", Json::Write(end));
        CHECK(ping(ben).friendPingData->challenges.empty());
    }

    ask();
    CHECK(ping(ben).friendPingData->challenges.size() == 1);
    local.Dev("clock 60");   // the friend's game is gone: nobody waits for it
    // Ada pings while Ben still counts as away, and that ends the challenge. Ben's own ping then
    // brings him back and must find nothing.
    ping(ada);
    CHECK(ping(ben).friendPingData->challenges.empty());

    // Ending a friendship must take an open challenge with it, and clear both friend lists
    // although one side asked.
    ask();
    CHECK(ping(ben).friendPingData->challenges.size() == 1);
    auto remove = AskedBy<RemoveFriendRequest>(ben);
    remove.friendId = ada.id;
    local.Ask<BaseServerResponse>("friends/removeFriend", Json::Write(remove));
    CHECK(ping(ben).friendPingData->challenges.empty());
    for (const char* account : {"account 1", "account 2"})
        CHECK(Json::Make<PlayerClientData>(local.Dev(account))->friendData->friends.empty());
}

TEST_CASE("a request is neither sent nor accepted where one of both has a full list") {
    LocalServer local;
    // The crowd takes the numbers 1 to 60, so the login that follows is account 61.
    local.Dev("crowd 60");
    const PlayerClientData ada = *local.LogIn().playerData;
    const auto invite = [&](const std::string& id) {
        PlayerClientData other;
        Json::Read(local.Dev("account " + id), other);
        auto request = AskedBy<InviteFriendRequest>(ada);
        request.playerCode = other.playerCode;
        return local.Ask<InviteFriendResponse>("friends/sendInvite", Json::Write(request));
    };
    // The numbers are the account, its friends and its waiting invitations. Ten invitations fill
    // the list of account 60, while 59 can still be asked.
    local.Dev("friends 60 0 10");
    CHECK(invite("60").otherInviteListFull);
    CHECK_FALSE(invite("59").otherInviteListFull);
    local.Dev("friends 61 50 1");
    CHECK(invite("58").inviteListFull);
    // The refusal just before must not have left an invitation behind, or this one would be
    // reported as pending.
    CHECK_FALSE(invite("58").hasPendingRequest);

    const auto accept = [&](uint32_t id) {
        auto request = AskedBy<AcceptFriendInviteRequest>(ada);
        request.friendId = id;
        request.accept = true;
        return local.Ask<AcceptFriendInviteResponse>("friends/acceptInvite", Json::Write(request));
    };
    // Accounts 1 to 50 are the friends, so the one invitation comes from 51.
    CHECK(accept(51).friendListFull);
    // Room in Ada's own list leaves the other side as the one possible obstacle: account 1 gets 50
    // friends and is refused, account 2 is accepted.
    local.Dev(R"(account 61 {"friendData": {"friends": []}})");
    local.Dev("friends 61 0 2");   // the first two accounts ask
    local.Dev("friends 1 50 0");
    CHECK(accept(1).otherFriendListFull);
    CHECK(accept(2).hasPresenceData);
}

TEST_CASE("names are plain, and change once a week") {
    LocalServer local;
    auto request = AskedBy<ChangeNameRequest>(*local.LogIn().playerData);
    // The order matters: refused names must not start the week's wait, so "Ada (2)" is still
    // accepted, with an empty token. "Ben" is a good name too, and is refused just because it
    // follows an accepted one.
    const std::pair<const char*, const char*> cases[] = {
        {"[FF0000]Ada", "ui_name_invalid"},
        {"Ada\nBen", "ui_name_invalid"},
        {" Ada", "ui_name_invalid"},
        {"Ad", "ui_name_too_short"},
        {"Ada of the Long Name", "ui_name_too_long"},
        {"Ada (2)", ""},
        {"Ben", "ui_name_too_soon"},
    };
    for (const auto& [name, refusal] : cases) {
        request.newName = name;
        CAPTURE(request.newName);
        CHECK(local.Ask<ChangeNameResponse>("player/changeName", Json::Write(request)).errorToken == refusal);
    }
}

TEST_CASE("a picture can be taken once it is earned") {
    constexpr int FIVE_WINS = 3, SOCIAL = 17, COMING = 18;
    LocalServer local;
    local.MoveClockTo(ReadDate("2026-01-19", 0));
    const PlayerClientData ada = *local.LogIn().playerData;
    const auto take = [&](int id) {
        auto request = AskedBy<ChangeProfileIconIdRequest>(ada);
        request.newId = id;
        return local.Ask<ChangeProfileIconIdResponse>("player/changeProfileIcon", Json::Write(request))
            .success;
    };
    const auto link = [&](const char* id) {
        auto request = AskedBy<LinkFacebookRequest>(ada);
        request.facebookIdentifier = id;
        return local.Ask<LinkFacebookResponse>("player/linkFacebookAccount", Json::Write(request)).success;
    };
    CHECK_FALSE(take(FIVE_WINS));
    CHECK_FALSE(take(COMING));
    // The same picture is refused before this day has passed and granted after it.
    local.Dev("clock 86400");
    CHECK(take(COMING));
    local.Dev(R"(account 1 {"wins": 5})");
    CHECK(take(FIVE_WINS));
    // An identifier with path and query characters is refused and must not count as a link, which
    // the picture on the next line shows.
    CHECK_FALSE(link("../me?x="));
    CHECK_FALSE(take(SOCIAL));
    CHECK(link("1234"));
    CHECK(take(SOCIAL));
}

TEST_CASE("the season's board counts the points of this season alone") {
    LocalServer local;
    const PlayerClientData ada = *local.LogIn().playerData;
    local.Dev("crowd 3");
    // Counted by points alone, account 2 would lead by far. Its points belong to another season,
    // so account 4 leads and the last of the four entries scores 0.
    local.Dev(R"(account 2 {"seasonInst": {"seasonId": -5, "totalSp": 99999}})");
    const auto boards = local.Ask<GetLBRResponse>("leaderboard/getLeaderboardData",
                                                  Json::Write(AskedBy<AuthenticatedServerRequest>(ada)));
    REQUIRE(boards.lbSeasonEntries.size() == 4);
    CHECK(boards.lbSeasonEntries.front()->playerId == 4);
    CHECK(boards.lbSeasonEntries.back()->score == 0);
}
