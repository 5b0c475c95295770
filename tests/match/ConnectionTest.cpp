/*
 * Plays whole visits of a player to match servers, without a real network: ping, search, join,
 * snapshots, and the ways in which these fail or are given up. Player owns the connection under
 * test and moves it and the StandInServer objects on in small steps of simulated time. It records
 * the connection's events in order, and most tests compare that list with the expected one. A
 * successful visit shows Connect twice, once for the search and once for the room. Ping must come
 * before Search, which uses its server list.
 */
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "hub/App.hpp"
#include "net/match/ConnectToMatchServerState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MatchUpdate.hpp"
#include "net/match/MessageHandler.hpp"
#include "tests/match/StandInServer.hpp"
#include <doctest/doctest.h>

using enum eServerConnectionEvent;
using enum fb::NetMessageType;

// In seconds, so 20 steps make one simulated second.
constexpr float STEP = 0.05f;

// A player who searches, joins and waits for the first snapshot.
class Player : public IMatchBattle {
public:
    explicit Player(std::vector<StandInServer*> servers) : servers(std::move(servers)) {
        // The account and the keys are static state shared by all players. The clock is moved by
        // the difference to the wanted time, not by a fixed hour, so players made one after
        // another in a loop don't add up their shifts.
        KivApiServer::SetPlayerIdAndToken(7, "token");
        // The device's clock is far behind that of the servers.
        KivApiServer::MoveClockBy(Clock::UnixSeconds() + 3600 - KivApiServer::CurrentUnixTime());
        PlayerManager::clientWriteKey.assign(CLIENT_KEY.begin(), CLIENT_KEY.end());
        PlayerManager::serverWriteKey.assign(SERVER_KEY.begin(), SERVER_KEY.end());
        connection.OnServerEvent.Add(this, &Player::OnEvent);
        connection.OnStateChange.Add(this, &Player::OnStateChange);
    }

    // The connection goes first, so a server can handle in the same step what the player has just
    // sent.
    void Step() {
        connection.Tick(STEP);
        for (StandInServer* server : servers) server->Step();
    }
    bool StepUntil(const std::function<bool()>& happened, float seconds = 60) {
        // The condition is tested before each step and once more after the last, so something that
        // has already happened costs no time. The limit counts simulated seconds, and 60 of them
        // are about 1200 steps.
        for (float time = 0; time < seconds; time += STEP) {
            if (happened()) return true;
            Step();
        }
        return happened();
    }

    void Ping() {
        std::vector<ServerSettings> list;
        // The list keeps the order of servers, so an index such as bestServerIndex also fits that
        // vector.
        for (const StandInServer* server : servers) list.push_back(server->Settings());
        connection.FindBestServerFromPing(list);
        REQUIRE(StepUntil([&] { return !connection.pingInProgress; }));
    }
    void Search() { connection.ConnectToBestServer(std::vector(connection.ServerList()), ""); }
    bool IsIdle() const { return dynamic_cast<NullServerState*>(&connection.State()); }
    // Null in any other state, so callers must test the result or know that the player is joining.
    JoinMultiServerState* Joining() const { return dynamic_cast<JoinMultiServerState*>(&connection.State()); }

    bool HasResults() const override { return hasResults; }
    void OnGamePlayLostConnection() override { ++battlesLost; }

    std::vector<StandInServer*> servers;
    KVServerConnection connection;
    std::vector<eServerConnectionEvent> events;
    Ptr<const fb::NetMultiJoinRoomResponse> joined;
    MatchUpdate update;
    int snapshots = 0, battlesLost = 0;
    bool hasResults = false;

private:
    void OnEvent(eServerConnectionEvent event, ConnectionState&) { events.push_back(event); }
    void OnStateChange(ConnectionState& state, ConnectionState&) {
        // Each visit to a room has its own state object, so the callbacks are attached anew
        // whenever one is entered, before the next tick can bring it a packet. Other states need
        // nothing.
        const auto room = dynamic_cast<JoinMultiServerState*>(&state);
        if (!room) return;
        room->OnJoinedRoom = [this](const auto& answer) { joined = answer; };
        room->OnReceiveNetPacket = [this](ByteView packet) { snapshots += update.Read(packet); };
    }
};

TEST_CASE("a player pings, searches, joins and gets snapshots") {
    StandInServer refusing, good;
    refusing.refusesPings = true;
    Player player({&refusing, &good});
    player.Ping();
    CHECK(player.connection.bestServerIndex == 1);
    // A refusal ends the pings to that server after the first, while the good one is measured
    // three times. The second server wins, though the first is listed before it.
    CHECK(player.connection.pingServerResults[0].sentPings == 1);
    CHECK(player.connection.pingServerResults[1].pingCount == 3);

    player.Search();
    REQUIRE(player.StepUntil([&] { return player.joined != nullptr; }));
    CHECK(player.events == std::vector{Connect, Connect});
    CHECK(player.connection.connectedToServerName == "Ember");
    CHECK(player.connection.IsConnected());
    CHECK(player.joined->TickRate() == 20);
    CHECK(player.joined->GameData()->PlayerData()->Get(0)->Name()->str() == "Ada");
    CHECK(std::ranges::count(good.received, NetMatchJoinReservedRoomResponse) ==
          1);   // not lost with the goodbye

    MessageBuilder message;
    // The snapshot is awaited only after this message, by which the client reports that it is
    // ready.
    player.connection.Send(message.Finish(fb::CreateClientReadyRequest(message)));
    CHECK(player.StepUntil([&] { return player.snapshots == 1; }));
}

TEST_CASE("a server that is lost leaves the player free to search again") {
    struct Case {
        std::string_view what;
        fb::NetMessageType ignored, fatal;
        std::vector<eServerConnectionEvent> events;
    };
    // The server either stays silent on the ignored message or leaves when the fatal one arrives.
    // The later that happens, the more Connect events come before the Disconnect: none while it
    // still checks the player, one during the search, two once the player is at the room.
    const Case cases[] = {
        {"it never accepts the player", NetMatchChallengeResponse, NONE, {ConnectTimeout, Disconnect}},
        {"it leaves before it accepts the player", NONE, NetMatchChallengeResponse, {Disconnect}},
        {"it leaves during the search", NONE, NetMatchMatchMakingCriteria, {Connect, Disconnect}},
        {"it leaves before the join answer", NONE, NetMultiJoinRoomRequest, {Connect, Connect, Disconnect}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        StandInServer server;
        if (c.ignored != NONE) server.ignored = {c.ignored};
        server.fatal = {c.fatal};
        Player player({&server});
        player.Ping();
        player.Search();
        // Waiting for the number of events, not for their content, lets the next check show the
        // whole list when it differs.
        REQUIRE(player.StepUntil([&] { return player.events.size() == c.events.size(); }));
        CHECK(player.events == c.events);
        CHECK(player.IsIdle());
    }
}

TEST_CASE("a battle learns that its server is gone, unless it is over") {
    for (const bool hasResults : {false, true}) {
        StandInServer server;
        Player player({&server});
        player.Ping();
        player.Search();
        REQUIRE(player.StepUntil([&] { return player.joined != nullptr; }));
        // The player lives on the stack, so this shared pointer has a deleter that does nothing.
        // It only provides the ownership type that the connection expects.
        const std::shared_ptr<IMatchBattle> battle(&player, [](IMatchBattle*) {});
        player.connection.battle = battle;
        player.hasResults = hasResults;
        // Both of the server's connections are cut, so the one used for the room is certainly
        // among them.
        server.transport->Disconnect(1);
        server.transport->Disconnect(0);
        player.StepUntil([&] { return !player.connection.HasPeer(); });
        CHECK(player.battlesLost == (hasResults ? 0 : 1));
        // With results the connection keeps its state, and the battle isn't told of a loss.
        // Without them the battle is told once and the connection becomes idle. In both cases no
        // Disconnect event is sent, as the list below shows.
        CHECK(player.IsIdle() == !hasResults);
        CHECK(player.events == std::vector{Connect, Connect});
    }
}

TEST_CASE("a game that closes says goodbye to its match") {
    StandInServer server;
    {
        Player player({&server});
        player.Ping();
        player.Search();
        REQUIRE(player.StepUntil([&] { return player.joined != nullptr; }));
    }
    server.Step();
    CHECK_FALSE(server.transport->IsInUse(0));
}

TEST_CASE("a player can give up at any time") {
    struct Case {
        std::string_view what;
        fb::NetMessageType ignored;   // the server keeps the player waiting here
        std::vector<eServerConnectionEvent> events;
    };
    // NONE is put into ignored here as well, unlike in the test of lost servers. The first row
    // expects no Connect, so the player is still held before being accepted.
    const Case cases[] = {
        {"while the server greets", NONE, {LeftMatchMaking, Disconnect}},
        {"while it searches", NetMatchMatchMakingCriteria, {Connect, LeftMatchMaking, Disconnect}},
        {"while it joins", NetMultiJoinRoomRequest, {Connect, Connect, LeftMatchMaking, Disconnect}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        StandInServer server;
        server.ignored = {c.ignored};
        Player player({&server});
        player.Ping();
        player.Search();
        // The condition never holds, so this just lets 2 seconds pass until the player is stuck at
        // the chosen point.
        player.StepUntil([] { return false; }, 2);
        // Leaving works differently in each phase: a joining room has its own call, and before
        // that the search is cancelled. The cast to a reference throws if the connection is in
        // neither state.
        if (const auto room = player.Joining())
            room->OnLeaveJoin();
        else
            dynamic_cast<ConnectToMatchServerState&>(player.connection.State()).SendLeaveMatchMaking();
        CHECK(player.StepUntil([&] { return player.IsIdle(); }));
        CHECK(player.events == c.events);
    }
}

TEST_CASE("who gives up when an opponent is on the way plays all the same") {
    StandInServer server;
    server.ignored = {NetMatchMatchMakingCriteria};
    server.hasOpponent = true;
    Player player({&server});
    player.Ping();
    player.Search();
    player.StepUntil([] { return false; }, 2);
    // The search is never answered, so what brings the player into the room is the server's
    // reaction to giving up. LeftMatchMaking must be missing from the events.
    player.connection.State().GiveUp();
    CHECK(player.StepUntil([&] { return player.joined != nullptr; }));
    // Five more seconds show that the wish to leave doesn't take effect late and end the joined
    // match.
    player.StepUntil([] { return false; }, 5);
    CHECK(player.connection.IsConnected());
    CHECK(player.events == std::vector{Connect, Connect});
}

TEST_CASE("what a server answers in place of a greeting") {
    struct Case {
        fb::NMatchError error;
        eServerConnectionEvent event;
        bool pingsAgain;
    };
    for (const Case& c : {Case{fb::NMatchError::VersionMismatch, VersionMismatch, false},
                          Case{fb::NMatchError::ServersDown, FailedToConnect, true}}) {
        StandInServer server, other;
        Player player({&server, &other});
        player.Ping();
        // The error is set only after the ping, which has to succeed first. Both servers get it,
        // since either may have been chosen as the best.
        server.error = other.error = c.error;
        server.received.clear();
        player.Search();
        REQUIRE(player.StepUntil([&] { return !player.events.empty(); }));
        CHECK(player.events == std::vector{c.event});
        // A wrong version can't be cured by another server, so no new ping starts. When servers
        // are down, the connection looks for a reachable one again.
        CHECK(player.connection.pingInProgress == c.pingsAgain);
    }
}

TEST_CASE("a player can go back into the same room") {
    StandInServer server;
    Player player({&server});
    player.Ping();
    player.Search();
    REQUIRE(player.StepUntil([&] { return player.joined != nullptr; }));
    // Cleared so that the list below holds only what the return itself sends.
    server.received.clear();
    player.connection.SetState(Ptr<JoinMultiServerState>::Make(true));
    bool isBack = false;
    // The state is entered within SetState, so Joining finds the new room here, and the callback
    // is in place before the first step.
    player.Joining()->OnRejoinedRoom = [&] { isBack = true; };
    CHECK(player.StepUntil([&] { return isBack; }));
    CHECK(server.received == std::vector{NetMultiRejoinRoomRequest});   // and no new visit
}

TEST_CASE("a matchmaking server is told what is searched for") {
    StandInServer server;
    Player player({&server});
    std::string asked;
    server.onMessage = [&](const fb::NetMessageTable& message) {
        // Data_as_ gives null when the message holds another type, so other messages leave asked
        // unchanged.
        if (const auto search = message.Data_as_NetMatchMatchMakingCriteria()) {
            asked = search->Challenger() ? "as challenger " : "search ";
            asked += std::to_string(search->ChallengeId());
        } else if (const auto practice = message.Data_as_NetMatchPracticeRequest()) {
            asked = "practice with " + std::to_string(practice->DeckIndex());
            if (practice->HeroCardInst())
                asked += " hero " + std::to_string(practice->HeroCardInst()->Level());
            if (!practice->EquippedCards()) return;
            for (const auto* card : *practice->EquippedCards())
                asked += " card " + std::to_string(card->CardDefId());
        }
    };
    const auto ask = [&](const std::function<void()>& search) {
        player.Ping();
        // Emptied after the ping and before the search, so the answer can only come from what
        // follows.
        asked.clear();
        search();
        player.StepUntil([&] { return !asked.empty(); });
        return asked;
    };
    const auto challenge = [&](uint32_t challenger) {
        const ServerSettings address = server.Settings();
        player.connection.challengeData = Ptr<FriendChallengeData>::Make(
            FriendChallengeData{5, challenger, 9, address.serverAddress, "", address.serverPort});
        player.connection.StartDirectChallenge();
    };
    PlayerManager::playerData = Ptr<PlayerClientData>::Make();
    // The same id as in the constructor of Player. A challenge whose challenger is 7 is therefore
    // the player's own and is sent as challenger; one by 8 is answered with a plain search for its
    // id.
    PlayerManager::playerData->id = 7;
    const auto hero = Ptr<CardInst>::Make(1);
    hero->level = 4;
    PlayerManager::cards.AddInst(hero, false);
    // The team has number 2 and lists cards 1 and 30. The player owns only card 1, so the request
    // names the other as -1. Number -1 fits no team, so that request carries neither hero nor
    // cards.
    PlayerManager::teams.AddInst(Ptr<TeamInst>::Make(TeamInst{2, 1, nullptr, 1, {1, 30}, {}}), false);

    CHECK(ask([&] { player.Search(); }) == "search 0");
    CHECK(ask([&] { challenge(7); }) == "as challenger 5");
    CHECK(ask([&] { challenge(8); }) == "search 5");
    CHECK(ask([&] {
              challenge(8);
              challenge(7);   // while the visit for the last one still ends
              CHECK(player.connection.challengeData);
          }) == "as challenger 5");
    for (const int deck : {2, -1}) {
        // Set anew in each round, because the flag holds for a single match.
        App::nextMatchIsPracticeMatch = true;
        App::nextMatchDeckIndex = deck;
        CHECK(ask([&] { player.Search(); }) ==
              (deck == 2 ? "practice with 2 hero 4 card 1 card -1" : "practice with -1"));
    }
    CHECK(player.StepUntil([&] { return player.joined != nullptr; }));
    CHECK_FALSE(App::nextMatchIsPracticeMatch);   // for this match only
    // Begin in tests/main.cpp doesn't clear these, so the account, cards and teams would reach the
    // next test.
    KivApiServer::StaticCleanup();
    PlayerManager::StaticCleanup();
}

TEST_CASE("messages reach their handlers in order, up to the first that fails") {
    flatbuffers::FlatBufferBuilder builder;
    // FlatBuffers can't nest one table's building in another's, so the entries are finished before
    // the message that refers to them.
    const std::vector entries = {
        fb::CreateNetMessageTable(builder,
                                  NetMatchLeaveMatchMakingRequest),   // nobody wants it, and it has no table
        fb::CreateNetMessageTable(builder, NetMatchChallengeRequest,
                                  fb::CreateNetMatchChallengeRequest(builder).Union()),
        fb::CreateNetMessageTable(builder, ClientReadyRequest, fb::CreateClientReadyRequest(builder).Union()),
        fb::CreateNetMessageTable(builder, NetMatchChallengeRequest,
                                  fb::CreateNetMatchChallengeRequest(builder).Union()),
    };
    builder.Finish(fb::CreateNetMessageDirect(builder, 0, 0, &entries));
    MessageHandler handler;
    std::string calls;
    handler.RegisterMessage<fb::NetMatchChallengeRequest>([&](const auto&) { calls += "challenge "; });
    // A second handler for the same type is ignored and the first stays, so its text must never
    // appear in calls.
    handler.RegisterMessage<fb::NetMatchChallengeRequest>(
        [&](const auto&) { calls += "second registration "; });
    handler.RegisterMessage<fb::ClientReadyRequest>([&](const auto&) {
        calls += "ready ";
        throw std::runtime_error("a test");
    });
    handler.GetIncomingMessages({builder.GetBufferPointer(), builder.GetSize()});
    // The unwanted first entry is passed over. The exception from the ready handler stays inside
    // GetIncomingMessages but drops the rest of the message, so the second challenge isn't
    // delivered.
    CHECK(calls == "challenge ready ");
    handler.UnRegisterMessage(ClientReadyRequest);
    handler.GetIncomingMessages({builder.GetBufferPointer(), builder.GetSize()});
    // Without the ready handler nothing throws, and the same message now delivers both challenges.
    CHECK(calls == "challenge ready challenge challenge ");
    // Bytes that form no message must be dropped without a call to a handler and without an
    // exception.
    handler.GetIncomingMessages(AsBytes("no message at all"));
    CHECK(calls == "challenge ready challenge challenge ");
}
