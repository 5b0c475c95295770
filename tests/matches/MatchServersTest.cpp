/*
 * Runs the match servers inside the test on a hand-moved clock, and checks what the players are
 * told against what their accounts keep. Servers sets up store, clock and servers; a WirePlayer
 * then connects to a matchmaking port with a function that writes its request. Time passes in
 * RunUntil, which lets the listed players, the clock and the servers take turns until a condition
 * holds. Duel builds on this with a match already under way. The last three cases need no
 * connection: they call MatchPlayer::ToPractise and AddMatchOutcome directly.
 */
#include "server/matches/MatchServers.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Random.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/NewAccount.hpp"
#include "tests/TempFolder.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include "tests/matches/WirePlayer.hpp"
#include <doctest/doctest.h>
#include <enet/enet.h>

// Accounts start with this many wins. One fewer makes a beginner, who is given the computer as
// opponent, so lowering it would keep the players of these tests from meeting.
constexpr int WINS = 5;   // of players who may meet others

// Counts the matches since AddAccount by taking off the wins given at the start: 5 wins and 1 loss
// give 6 - 5 = 1. It holds for accounts that began with WINS.
static int MatchesOf(const Account& account) {
    return account.player.wins + account.player.losses + account.player.draws - WINS;
}

// The match servers on a clock that the test moves, with players whose accounts are in the store.
struct Servers {
    // A fixed start in milliseconds, so that deadlines and account times do not depend on the day
    // of the run.
    Servers() { clock.FollowSteps(1'700'000'000'000); }

    // The tests read results through the returned pointer, so they rely on the store and the
    // servers changing this very object and not a copy.
    Ptr<Account> AddAccount() {
        auto account = Ptr<Account>::Make();
        PlayerClientData& player = account->player;
        player.id = accounts.NextId();
        account->guid = "device " + std::to_string(player.id);
        FillNewAccount(*account, eNewAccount::FinishedPlayer, clock.UnixSeconds());
        player.tier = 1;
        // With won training battles behind him the player gets a real match; the lesson cases set
        // this back to 0 before they connect.
        player.trainingBattlesWon = 3;
        player.trophies = 100;
        player.wins = WINS;
        // Crowns that count are taken off this number, so it starts well above what one match can
        // use.
        player.crownEnergy = 30;
        player.authToken = "token " + std::to_string(player.id);
        // Player n gets keys filled with 2n and 2n + 1, so ids 1 and 2 use the bytes 2, 3 and 4, 5
        // and share none. The bytes wrap at 256, so ids that lie 128 apart would have the same
        // keys.
        player.clientWriteKeyEncoded = Cipher::ToBase64(Bytes(32, uint8_t(2 * player.id)));
        player.serverWriteKeyEncoded = Cipher::ToBase64(Bytes(32, uint8_t(2 * player.id + 1)));
        accounts.Save(account);
        return account;
    }

    // The challenger has so much time to come.
    void Challenge(uint32_t id, const Account& from, const Account& to, int64_t ms = 1000) {
        // What is stored is a deadline on the test's clock, not a duration. With ms at 0 it is
        // reached at once, and who accepts is not kept waiting for a challenger who is not there.
        servers.Challenges().push_back(
            {Ptr<FriendChallengeData>::Make(
                 FriendChallengeData{.id = id, .challengerId = from.player.id, .challengeeId = to.player.id}),
             clock.Ms() + ms});
    }

    // Frame by frame, until it is done or so many seconds of the match's time are over.
    bool RunUntil(float seconds, std::initializer_list<WirePlayer*> players,
                  const std::function<bool()>& isDone) {
        // The limit counts frames of simulated time: 1.5 seconds are one and a half times
        // STEPS_PER_SECOND, rounded down.
        for (int frame = 0; frame < int(seconds * ServerClock::STEPS_PER_SECOND); ++frame) {
            // Asked before anything moves, so a condition that already holds costs no time. Some
            // tests also do work in it once a frame.
            if (isDone()) return true;
            // Players go first, so that the servers can handle in the same frame what was just
            // sent. A player who is not listed does not run at all, which is how the tests play a
            // game that has hung or lost its line.
            for (WirePlayer* player : players) player->Run();
            clock.Step();
            servers.Run();
        }
        // The last frame may have fulfilled the condition after the check at its top.
        return isDone();
    }

    // The order of these members matters, since they are built from top to bottom and destroyed in
    // reverse. The store needs the folder's path, and the servers hold the store, the clock and a
    // function that writes to the log, so they come last and are gone before what they use.
    const PackedDefinitions definitions;
    TempFolder folder;
    ServerClock clock;
    AccountStore accounts{folder.Path()};
    std::string log;
    MatchServers servers{accounts, clock, [this](std::string_view line) { log += std::string(line) + '\n'; }};
};

// The request of somebody who will meet anyone. It names no challenge, while the friends' cases
// pass a challenge id as third argument.
static ByteView Search(MessageBuilder& message) {
    return message.Finish(fb::CreateNetMatchMatchMakingCriteria(message, message.CreateString("")));
}

TEST_CASE("two players who search meet, and they and their accounts read the same winner") {
    Servers local;
    const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount()};
    const auto ports = local.servers.MatchmakingPorts();
    accounts[1]->player.facebookData->facebookId = "ada";
    // Each searches on a port of its own, so they can meet only if the ports share their
    // searchers.
    WirePlayer first(accounts[0]->player, ports[0], Search), second(accounts[1]->player, ports[1], Search);
    REQUIRE(local.RunUntil(300, {&first, &second}, [&] { return first.hasLeft && second.hasLeft; }));

    CHECK(first.opponent == accounts[1]->player.name);
    CHECK(first.opponentFacebookId == "ada");
    CHECK(first.arenaId == 1);
    CHECK(first.cardsPlayed > 5);
    REQUIRE(first.end);
    REQUIRE(second.end);
    CHECK(first.end->winningTeam == second.end->winningTeam);
    for (const WirePlayer* player : {&first, &second}) CHECK(player->brokenSnapshots == 0);
    for (const auto& account : accounts) {
        const auto& end = *first.end;
        // Either player may be team 0, so the side is found by player id and not by the order of
        // the accounts.
        const auto& own = end.Team0Data.PlayerId == account->player.id ? end.Team0Data : end.Team1Data;
        // The comparison adds 1 for the winner and 0 otherwise. A draw adds no win either, but the
        // next check still wants exactly one match counted.
        CHECK(account->player.wins == WINS + (end.winningTeam == own.Team));
        CHECK(MatchesOf(*account) == 1);
        CHECK(account->player.trophies == 100 + own.TrophyDelta);
    }
}

TEST_CASE("a match that cannot be saved for one player counts for neither") {
    // Either account is spoilt in turn, so the outcome cannot hang on which of the two is saved
    // first.
    for (const size_t spoilt : {0u, 1u}) {
        Servers local;
        const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount()};
        const auto ports = local.servers.MatchmakingPorts();
        WirePlayer first(accounts[0]->player, ports[0], Search),
            second(accounts[1]->player, ports[1], Search);
        // AddAccount has already saved both under different guids, so the refusal comes with a
        // later save, once the match has something to write.
        accounts[spoilt]->guid = accounts[1 - spoilt]->guid;   // the file refuses two of one device
        REQUIRE(local.RunUntil(300, {&first, &second}, [&] { return first.hasLeft && second.hasLeft; }));
        CHECK(local.log.find("counts for nobody") != local.log.npos);
        // Read from the store and not through the test's own pointers, because what the store
        // holds after the failed save is what counts.
        for (const auto& account : local.accounts.All()) CHECK(MatchesOf(*account) == 0);
    }
}

TEST_CASE("a match counts only for players who have come to it") {
    Servers local;
    const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount()};
    const uint16_t port = local.servers.MatchmakingPorts()[0];
    WirePlayer absent(accounts[0]->player, port, Search), player(accounts[1]->player, port, Search);
    // From here on the absent player is no longer run: a place is reserved for him, but he does
    // not come to the match.
    REQUIRE(local.RunUntil(2, {&absent, &player}, [&] { return absent.isReserved; }));
    REQUIRE(local.RunUntil(300, {&player}, [&] { return player.hasLeft; }));
    // The match still takes place under the absent player's name, although it leaves his account
    // as it was.
    CHECK(player.opponent == accounts[0]->player.name);
    CHECK(MatchesOf(*accounts[0]) == 0);
    CHECK(accounts[0]->player.trophies == 100);
    CHECK(MatchesOf(*accounts[1]) == 1);
}

TEST_CASE("nobody meets a game that has died in its search") {
    Servers local;
    const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount()};
    const uint16_t port = local.servers.MatchmakingPorts()[0];
    WirePlayer dead(accounts[0]->player, port, Search);
    REQUIRE(local.RunUntil(1, {&dead}, [&] { return dead.isAccepted; }));
    // A condition that is never true just lets time pass. No player runs meanwhile, so the
    // accepted search falls silent, and 1.5 seconds must be enough for it to be dropped.
    REQUIRE_FALSE(local.RunUntil(1.5f, {}, [] { return false; }));
    WirePlayer player(accounts[1]->player, port, Search);
    REQUIRE(local.RunUntil(10, {&player}, [&] { return !player.opponent.empty(); }));
    CHECK(player.opponent != accounts[0]->player.name);
}

TEST_CASE("two friends meet when each waits for the other, by whichever challenge") {
    struct Case {
        std::string_view what;
        uint32_t adaBy, benBy;   // none: 0
        bool meet;
    };
    // The first four ids follow the order in which the challenges are added below. REFUSED is 5
    // and is never added, so it names a challenge that the server does not have.
    enum : uint32_t { GIVEN_UP = 1, ADA_ASKS, BEN_ASKS, ADA_ASKS_CY, REFUSED };
    // The two ids need not be equal. Ada waiting by 2 and Ben by 1 meet, since both challenges lie
    // between them, but Ada waiting by 4 waits for Cy, so Ben's 1 finds nobody.
    const Case cases[] = {{"accepted", ADA_ASKS, ADA_ASKS, true},
                          {"both have asked", ADA_ASKS, BEN_ASKS, true},
                          {"an old one accepted, while the next one stands", ADA_ASKS, GIVEN_UP, true},
                          {"given up", 0, GIVEN_UP, false},
                          {"waits for somebody else", ADA_ASKS_CY, GIVEN_UP, false},
                          {"refused", 0, REFUSED, false}};
    for (const Case& c : cases) {
        INFO(c.what);
        Servers local;
        const Ptr<Account> ada = local.AddAccount(), ben = local.AddAccount(), cy = local.AddAccount();
        local.Challenge(GIVEN_UP, *ada, *ben, 0);
        local.Challenge(ADA_ASKS, *ada, *ben, 0);
        local.Challenge(BEN_ASKS, *ben, *ada, 0);
        local.Challenge(ADA_ASKS_CY, *ada, *cy, 0);
        const uint16_t port = local.servers.MatchmakingPorts()[0];
        // The id is captured by value, because the returned function is used after this call has
        // ended.
        const auto by = [](uint32_t id) {
            return
                [id](MessageBuilder& m) { return m.Finish(fb::CreateNetMatchMatchMakingCriteria(m, 0, id)); };
        };
        // Stays empty where Ada does not come, which the cases mark with 0.
        std::optional<WirePlayer> first;
        if (c.adaBy != 0) {
            first.emplace(ada->player, port, by(c.adaBy));
            // Ids start at 1 and the list at 0: ADA_ASKS is 2 and stands at index 1. Adding the
            // challenges above in another order would break this.
            const auto& asked = local.servers.Challenges()[c.adaBy - 1];
            CHECK_FALSE(local.servers.IsThere(asked));
            // Ada has to be waiting before Ben connects, since with their deadlines already over
            // nobody would wait for her.
            CHECK(local.RunUntil(1, {&*first}, [&] { return local.servers.IsThere(asked); }));
        }
        WirePlayer second(ben->player, port, by(c.benBy));
        // Ada must go on running while Ben connects, or her search would be dropped as that of a
        // dead game.
        const auto run = [&](float seconds, const std::function<bool()>& isDone) {
            return first ? local.RunUntil(seconds, {&*first, &second}, isDone)
                         : local.RunUntil(seconds, {&second}, isDone);
        };
        // Either answer ends the wait, so a refusal must also come within a second and not as
        // endless waiting.
        CHECK(run(1, [&] { return second.isReserved || second.hasLeft; }));
        CHECK(second.isReserved == c.meet);
    }
}

TEST_CASE("who accepts while the challenger is on the way waits for him, but not for long") {
    for (const bool comes : {true, false}) {
        CAPTURE(comes);
        Servers local;
        const Ptr<Account> ada = local.AddAccount(), ben = local.AddAccount();
        local.Challenge(7, *ada, *ben, 2000);
        const auto meet = [](MessageBuilder& m) {
            return m.Finish(fb::CreateNetMatchMatchMakingCriteria(m, 0, 7));
        };
        const uint16_t port = local.servers.MatchmakingPorts()[0];
        WirePlayer friendly(ben->player, port, meet);
        // 1.5 of the challenger's 2 seconds pass here, and the friend must still be waiting.
        REQUIRE_FALSE(local.RunUntil(1.5f, {&friendly}, [&] { return friendly.hasLeft; }));
        std::optional<WirePlayer> challenger;
        if (comes) challenger.emplace(ada->player, port, meet);
        // The deadline falls half a second into this wait. The list needs two entries either way,
        // so when nobody comes the friend is simply listed twice.
        CHECK(local.RunUntil(2, {&friendly, comes ? &*challenger : &friendly},
                             [&] { return friendly.isReserved || friendly.hasLeft; }));
        CHECK(friendly.isReserved == comes);
    }
}

// Two players who have met.
struct Duel : Servers {
    // Base and members are complete by now, so both players are already searching. A duel that
    // does not reach the match within a minute ends the test here.
    Duel() {
        REQUIRE(
            RunUntil(60, {&first, &second}, [&] { return second.update.gameState == eGameState::Match; }));
    }
    // Read from what the second player sees, because the first may have left or hung. It needs an
    // update that still lists the first player.
    int TeamOfFirst() const {
        const auto& players = second.update.playerInfos;
        return std::ranges::find(players, accounts[0]->player.id, &MatchUpdate::PlayerInfo::playerId)->teamId;
    }
    int TroopsOfFirst() const {
        return int(std::ranges::count_if(second.update.units, [this](auto& unit) {
            return unit.unitType == UnitType::TeamFighter && unit.teamId == TeamOfFirst();
        }));
    }

    // The accounts must be declared before the players, who are built from them. The list is
    // evaluated from left to right, so accounts[0] belongs to first.
    const Ptr<Account> accounts[2] = {AddAccount(), AddAccount()};
    const uint16_t port = servers.MatchmakingPorts()[0];
    WirePlayer first{accounts[0]->player, port, Search}, second{accounts[1]->player, port, Search};
};

TEST_CASE("who leaves another player has lost, and who stays fights the computer for his own result") {
    Duel duel;
    duel.first.Leave();
    REQUIRE(duel.RunUntil(2, {&duel.first, &duel.second}, [&] { return duel.first.hasLeft; }));
    CHECK(duel.accounts[0]->player.losses == 1);
    // The troops of who left are gone at once; new ones on his team within 20 seconds show that
    // the computer has taken over his side.
    CHECK(duel.TroopsOfFirst() == 0);
    CHECK(duel.RunUntil(20, {&duel.second}, [&] { return duel.TroopsOfFirst() > 0; }));
    // Brings down the castle on the side of who left, so that the match ends now and with a known
    // winner.
    duel.servers.ChangeRunning({.team = duel.TeamOfFirst(), .castle = 0});
    REQUIRE(duel.RunUntil(20, {&duel.second}, [&] { return duel.second.hasLeft; }));
    CHECK(duel.accounts[1]->player.wins == WINS + 1);
    for (const auto& account : duel.accounts) CHECK(MatchesOf(*account) == 1);
}

TEST_CASE("who is without a line for long has lost") {
    Duel duel;
    const auto isMissed = [&] { return duel.accounts[0]->player.losses == 1; };
    // Four seconds of silence must not cost the match yet; some time in the next 30 they must.
    CHECK_FALSE(duel.RunUntil(4, {&duel.second}, isMissed));
    CHECK(duel.RunUntil(30, {&duel.second}, isMissed));
    // The second player's match is still going on, so nothing has been added for him.
    CHECK(MatchesOf(*duel.accounts[1]) == 0);
}

TEST_CASE("what a match against the computer is worth to who leaves it") {
    struct Case {
        const char* what;
        eGameState phase;
        bool isLesson, castleFalls;
        int wins, losses;
    };
    // Leaving costs a loss, except in a lesson, where it costs nothing. If the other castle is
    // already falling, it is a win in both kinds.
    const Case cases[] = {{"before it begins", eGameState::NotInitialized, false, false, 0, 1},
                          {"while it is played", eGameState::Match, false, false, 0, 1},
                          {"while the other castle falls", eGameState::Match, false, true, 1, 0},
                          {"a lesson", eGameState::Match, true, false, 0, 0},
                          {"a lesson while the other castle falls", eGameState::Match, true, true, 1, 0}};
    for (const Case& c : cases) {
        INFO(std::string(c.what));
        Servers local;
        const Ptr<Account> account = local.AddAccount();
        if (c.isLesson) account->player.trainingBattlesWon = 0;
        WirePlayer player(account->player, local.servers.MatchmakingPorts()[0], Search);
        // The opponent's name shows that a match has been found, so the phase that is compared
        // belongs to it and not to the time of searching.
        REQUIRE(local.RunUntil(
            60, {&player}, [&] { return !player.opponent.empty() && player.update.gameState == c.phase; }));
        if (c.castleFalls) local.servers.ChangeRunning({.team = 1, .castle = 0});
        // The result is ignored on purpose: this gives the servers a fifth of a second to act on
        // the falling castle before the player leaves.
        local.RunUntil(0.2f, {&player}, [] { return false; });
        player.Leave();
        REQUIRE(local.RunUntil(2, {&player}, [&] { return player.hasLeft; }));
        CHECK(account->player.wins == WINS + c.wins);
        CHECK(account->player.losses == c.losses);
    }
}

TEST_CASE("what the server's end cuts off counts for nobody") {
    Ptr<Account> accounts[2];
    {
        Duel duel;
        // The accounts are copied out because they have to outlive the duel, whose servers are
        // destroyed at the end of this block in the middle of the match.
        std::ranges::copy(duel.accounts, accounts);
    }
    for (const auto& account : accounts) CHECK(MatchesOf(*account) == 0);
}

TEST_CASE("nobody has left a server that stood still for long") {
    for (const int seconds : {4, 11}) {
        CAPTURE(seconds);
        const bool isLong = seconds == 11;
        Duel duel;
        duel.first.Leave();
        // One run sends the farewell while the servers stand still, so it is waiting for them when
        // they go on.
        duel.first.Run();
        // Only the clock moves here; without servers.Run() this is a server that hangs for 4 or 11
        // seconds.
        for (int i = 0; i < seconds * ServerClock::STEPS_PER_SECOND; ++i) duel.clock.Step();
        duel.clock.FollowRealTime();   // which is no pause
        // After 11 seconds the match is broken off, so the second player is out as well and nobody
        // has lost. After 4 it goes on, and the farewell counts as a loss for the first.
        CHECK(duel.RunUntil(2, {&duel.first, &duel.second}, [&] { return duel.second.hasLeft; }) == isLong);
        CHECK(duel.accounts[0]->player.losses == (isLong ? 0 : 1));
        CHECK(MatchesOf(*duel.accounts[1]) == 0);
    }
}

TEST_CASE("a match that fails is broken off, counts for nobody, and the server goes on") {
    Duel duel;
    LoadJSONDefs({});   // the content was built anew, without the heroes' cards
    // With the definitions emptied, this change drives the running match into its failure. Both
    // players must then be sent away and not be left hanging.
    duel.servers.ChangeRunning({.team = 0, .health = 0});
    const auto haveLeft = [&] { return duel.first.hasLeft && duel.second.hasLeft; };
    CHECK(duel.RunUntil(30, {&duel.first, &duel.second}, haveLeft));
    for (const auto& account : duel.accounts) CHECK(MatchesOf(*account) == 0);
}

TEST_CASE("a beginner meets the computer, whoever else searches") {
    Servers local;
    const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount()};
    // One win short of WINS, set before he connects so that his search is already judged by it.
    accounts[0]->player.wins = WINS - 1;
    const uint16_t port = local.servers.MatchmakingPorts()[0];
    WirePlayer beginner(accounts[0]->player, port, Search), other(accounts[1]->player, port, Search);
    REQUIRE(local.RunUntil(10, {&beginner, &other},
                           [&] { return !beginner.opponent.empty() && !other.opponent.empty(); }));
    CHECK(beginner.opponent != accounts[1]->player.name);
    // The other player has enough wins, but must not be paired with the beginner either, though
    // both search on one port at the same time.
    CHECK(other.opponent != accounts[0]->player.name);
}

TEST_CASE("a plain ENet host connects to every port") {
    Servers s;
    std::vector<uint16_t> ports = s.servers.MatchmakingPorts();
    ports.push_back(s.servers.GamePort());
    for (const uint16_t port : ports) {
        ENetHost* host = enet_host_create(nullptr, 1, 1, 0, 0);
        // ENet wants the address in network byte order but the port in the host's own.
        const ENetAddress address{htonl(INADDR_LOOPBACK), port};
        enet_host_connect(host, &address, 1, 0);
        ENetEvent event{};
        // The condition itself drives the client, waiting up to 1 ms per frame, while RunUntil
        // keeps the servers answering the handshake. Any event ends the wait, so its type is
        // checked afterwards.
        CHECK(s.RunUntil(1, {}, [&] { return enet_host_service(host, &event, 1) > 0; }));
        CHECK(event.type == ENET_EVENT_TYPE_CONNECT);
        enet_host_destroy(host);
    }
}

TEST_CASE("who is alone gets a computer opponent, and noise from others changes nothing") {
    Servers local;
    const Ptr<Account> account = local.AddAccount();
    const uint16_t port = local.servers.MatchmakingPorts()[0];
    WirePlayer player(account->player, port, Search);

    // Same id and keys as the real player, with only the token wrong, so it is the token that must
    // decide.
    PlayerClientData thief = account->player;
    thief.authToken = "guessed";
    WirePlayer stranger(thief, port, Search);
    const auto noise = MatchTransport::Connect(MatchPort::ADDRESS, port);
    // A fixed seed, so that the noise is the same in each run.
    Random random(3);
    const bool isOver = local.RunUntil(300, {&player, &stranger}, [&] {
        // Whatever came back is taken out and dropped, then one random packet goes out per frame,
        // for as long as the real player's match lasts.
        while (noise->Next()) {
        }
        Bytes garbage(size_t(random.Range(1, 3000)));
        for (uint8_t& byte : garbage) byte = uint8_t(random.Next());
        noise->Send(MatchTransport::SERVER, garbage);
        return player.hasLeft;
    });
    REQUIRE(isOver);
    CHECK(player.end);
    CHECK(stranger.hasLeft);
    // Having left is not enough: the stranger must have been turned away without ever being
    // accepted.
    CHECK_FALSE(stranger.isAccepted);
}

TEST_CASE("a player whose game has hung comes back into the match") {
    Duel duel;
    WirePlayer &first = duel.first, &second = duel.second;
    // Three seconds of silence stay below the four that another case shows to cost nothing.
    REQUIRE_FALSE(duel.RunUntil(3, {&second}, [] { return false; }));
    // The jump back happens while the player is away, so his return must not depend on the date.
    duel.clock.MoveBy(-3600);   // somebody sets the date
    first.Rejoin();
    const int before = first.snapshots;
    // isBack alone could hold without new data, so the count of snapshots must also rise above
    // what it was before the return.
    REQUIRE(duel.RunUntil(5, {&first, &second}, [&] { return first.isBack && first.snapshots > before; }));
    CHECK(first.update.units.at(0).serializedState.createFrame);   // the game may have begun anew
    REQUIRE(duel.RunUntil(300, {&first, &second}, [&] { return first.end && second.end; }));
    CHECK(first.end->winningTeam == second.end->winningTeam);
}

TEST_CASE("each kind of match begins in its own arena") {
    struct Case {
        std::string_view what;
        WirePlayer::Wish wish;
        int players;
        fb::eGameMode mode;
        int arenaId;
    };
    const Case cases[] = {
        {"practice", [](MessageBuilder& m) { return m.Finish(fb::CreateNetMatchPracticeRequest(m, 0, 1)); },
         1, fb::eGameMode::TestDeck, 0},
        {"challenge of a friend",
         [](MessageBuilder& m) { return m.Finish(fb::CreateNetMatchMatchMakingCriteria(m, 0, 77)); }, 2,
         fb::eGameMode::DirectChallenge, 1},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        Servers local;
        const Ptr<Account> accounts[] = {local.AddAccount(), local.AddAccount(), local.AddAccount()};
        // The second player's cards keep their own levels, so the equal levels checked below must
        // come from the match and not from the accounts.
        for (const auto& card : accounts[0]->player.cards) card->level = 5;   // friends meet as equals
        local.Challenge(77, *accounts[0], *accounts[1]);
        const uint16_t port = local.servers.MatchmakingPorts()[0];
        // He sends the same challenge id, 77, but is neither of its two players, so the first must
        // still meet the second.
        WirePlayer stranger(accounts[2]->player, port, c.wish);   // comes first, but is not meant
        local.RunUntil(1, {&stranger}, [&] { return stranger.isAccepted; });
        WirePlayer first(accounts[0]->player, port, c.wish);
        WirePlayer second(accounts[1]->player, port, c.players == 2 ? c.wish : Search);
        REQUIRE(local.RunUntil(60, {&first, &second},
                               [&] { return first.snapshots > 0 && second.snapshots > 0; }));
        CHECK(first.mode == c.mode);
        CHECK(first.arenaId == c.arenaId);
        // Compares two truths: the opponent is the second account exactly when the case is for
        // two, and somebody else in practice.
        CHECK((first.opponent == accounts[1]->player.name) == (c.players == 2));
        CHECK(first.update.units.size() == 4);   // both castles and both heroes, at once
        if (c.players == 2) CHECK(first.update.units[0].level == first.update.units[2].level);
        CHECK(first.update.stateTime > 0);
    }
}

TEST_CASE("practice without a chosen deck is a surprise, with the player's own cards") {
    Servers local;
    PlayerClientData& account = local.AddAccount()->player;
    for (const auto& card : account.cards) card->level = 3;
    std::set<std::pair<int, int>> seen;
    for (int i = 0; i < 20; ++i) {
        // The -1 stands for no chosen deck, so hero and cards are drawn anew in each round.
        const MatchPlayer player = MatchPlayer::ToPractise(account, -1);
        seen.insert({player.hero.cardDefId, player.deck.at(0).cardDefId});
        CHECK(player.deck.size() == 6);
        CHECK(std::ranges::all_of(player.deck, [](auto& card) { return card.level == 3; }));
        CHECK((player.hero.level == 3 && player.engine.level == 3));
    }
    // Twenty draws must give at least six different pairs of hero and first card, a loose bound
    // that leaves room for repeats.
    CHECK(seen.size() > 5);
}

TEST_CASE("a match changes its players' accounts by its kind and its end") {
    struct Case {
        std::string_view what;
        MatchOutcome outcome;
        int trophies, wins, losses, crowns;
    };
    // The account has 100 trophies, so an equal win leads to 130 and an equal loss to 75, while a
    // gap of 8900 still brings only 40. A draw is neither won nor lost. Practice changes nothing,
    // not even the energy, despite a win with three knock-outs.
    const Case cases[] = {
        {"won against an equal", {.won = true, .knockOuts = 3, .opponentTrophies = 100}, 30, 1, 0, 3},
        {"won against a much stronger one", {.won = true, .opponentTrophies = 9000}, 40, 1, 0, 0},
        {"lost to an equal", {.lost = true, .knockOuts = 1, .opponentTrophies = 100}, -25, 0, 1, 1},
        {"draw", {.opponentTrophies = 100}, 0, 0, 0, 0},
        {"practice", {.mode = eGameMode::TestDeck, .won = true, .knockOuts = 3}, 0, 0, 0, 0},
    };
    Servers local;
    for (const Case& c : cases) {
        INFO(c.what);
        const Ptr<Account> account = local.AddAccount();
        // Sets and remembers the start in one step; three crowns then leave 10 - 3 = 7.
        const int energy = account->player.crownEnergy = 10;
        CHECK(AddMatchOutcome(*account, c.outcome) == c.trophies);
        CHECK(account->player.trophies == 100 + c.trophies);
        CHECK(account->player.wins == WINS + c.wins);
        CHECK(account->player.losses == c.losses);
        CHECK(account->player.crownEnergy == energy - c.crowns);
    }
    const Ptr<Account> account = local.AddAccount();
    // The loss ends a streak of two and the last win begins one of 1, so the longest must stay at
    // 2.
    for (const bool won : {true, true, false, true}) AddMatchOutcome(*account, {.won = won, .lost = !won});
    CHECK(account->player.longestStreak == 2);
}

TEST_CASE("a match counts only the crowns that its player sees fly") {
    struct Case {
        std::string_view what;
        int tier;
        std::vector<int> needed;   // by each chest
        int crowns;
    };
    // Three knock-outs and the razed castle make 4 crowns. Without chests all 4 count; with chests
    // that need 1 and 2, the larger need limits them to 2; full chests take 0. At tier 0 nothing
    // counts, even with 9 needed.
    const Case cases[] = {{"no chest", 1, {}, 4},
                          {"as many as the emptiest chest needs", 1, {1, 2}, 2},
                          {"full chests", 1, {0, 0}, 0},
                          {"training", 0, {9}, 0}};
    Servers local;
    for (const Case& c : cases) {
        INFO(c.what);
        const Ptr<Account> account = local.AddAccount();
        PlayerClientData& player = account->player;
        player.tier = c.tier;
        player.chests.clear();
        // emplace_back returns the new element, so the goal is set on the chest just added.
        for (const int needed : c.needed) player.chests.emplace_back(Ptr<ChestInst>::Make())->goal = needed;
        const int energy = player.crownEnergy;
        AddMatchOutcome(*account, {.knockOuts = 3, .razedCastle = true});
        CHECK(player.crownEnergy == energy - c.crowns);
    }
}
