/*
 * Hosts matches between two sides over one port and enters their results in the players' accounts.
 * Reserve makes a room and hands out the numbers by which Join and Rejoin later find a seat in it.
 * Run first empties the port, where Answer passes other messages on to the room of the sender's
 * seat, then lets the rooms take the steps that are due and removes those that have ended. A step
 * advances the match, counts a fresh result, and sends snapshots to the players who are there.
 * Nothing runs by itself: the caller has to use MsToNextStep to know when Run is due.
 */
#include "server/matches/GameServer.hpp"
#include "account/records/CollectionRecords.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "net/match/MatchUpdate.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/matches/Match.hpp"
#include "server/matches/MatchSnapshot.hpp"
#include "server/matches/MatchStaging.hpp"
#include <bitset>
#include <random>

constexpr int MOST_PEERS = 256;
// Whole milliseconds, rounded down: 30 steps a second would give 33.
constexpr int STEP_MS = 1000 / Match::STEPS_PER_SECOND;
constexpr int MOST_LATE_MS = 500;   // a server that was held up longer does not catch up
constexpr int GIVEN_UP_MS = 5000;   // games wait at least so long for a server that says nothing
constexpr int JOIN_MS = 30000;      // a room is kept for its players
constexpr int INTRODUCED = 20;      // snapshots, until a game surely knows what is there
constexpr const char* SERVER_NAME = "Hearthside";

// A seat is reserved while it has a handoffId but no peer, taken while it has a peer, and given up
// once both are reset. The told fields remember what the last snapshot held, so that Learns can
// find what is new.
struct GameServer::Seat {
    uint64_t handoffId = 0;   // none: the computer's, or its player has left
    SessionKeys keys;
    int peer = -1;   // while its player is there
    int snapshots = 0;
    eGameState toldPhase = eGameState::NotInitialized;
    std::bitset<256> toldUnits, toldProps;   // by id: were in the last snapshot

    bool IsTaken() const { return peer >= 0; }
    bool Learns(const MatchUpdate& update);   // of a new phase, unit or prop
};

struct GameServer::Room {
    // The id is drawn before the match is built, so a setup that throws uses up a number. Ids
    // start at 1.
    Room(GameServer& server, const MatchSetup& setup)
        : server(server), id(++server.lastRoomId), match(setup), reservedMs(server.clock.Ms()) {}

    // What a match cannot bear, such as definitions that have changed, ends only that one.
    void Try(const auto& act) {
        try {
            act();
        } catch (const std::exception& error) {
            BreakOff(error.what());
        }
    }
    void BreakOff(const std::string& reason) {
        server.writeLog("match " + std::to_string(id) + " is broken off: " + reason);
        match.Cancel();
    }
    void Run();   // every step that is due
    void Take(int team, const fb::NetMessageTable& message);
    void Leave(int team);
    bool HasEnded() const;
    // Measured from the moment the next step was due. A room to which nobody has come has no such
    // moment and cannot be held up.
    bool WasHeldUp() const { return nextStepMs != 0 && server.clock.Ms() - nextStepMs >= GIVEN_UP_MS; }

    GameServer& server;
    const uint64_t id;
    Match match;
    // By team, as are the sides of the match.
    std::array<Seat, 2> seats;
    int64_t reservedMs = 0;
    int64_t nextStepMs = 0;      // 0: nobody has come yet
    int64_t silentUntilMs = 0;   // a developer wants it so

private:
    void Step();
    void Report();
    std::array<int, 2> Count(std::initializer_list<int> teams);
    void SendSnapshots();

    // Counts steps and not packets: it also goes on while the room is silent.
    uint64_t packetId = 0;
    MatchUpdate update;
};

// The accounts and the clock are held by reference and must outlive the server.
GameServer::GameServer(AccountStore& accounts, const ServerClock& clock, WriteLog writeLog)
    : accounts(accounts), clock(clock), writeLog(std::move(writeLog)), port(MOST_PEERS, clock) {}

// Defined here because the list of rooms can only be destroyed where Room is a complete type.
GameServer::~GameServer() = default;   // what it cuts off counts for nobody

// Nobody can guess it from others: it is all that a game shows to take its seat.
static uint64_t MakeId() {
    std::random_device secret;
    // Two draws of 32 bits fill the upper and the lower half. The last bit is set so that the id
    // is never 0, which stands for none.
    return uint64_t(secret()) << 32 | secret() | 1;
}

// The room is built first, so when the match throws, no seat, opponent or list entry has been
// touched. It joins the list only when its seats are filled in.
Reservation GameServer::Reserve(const MatchSetup& setup, const std::array<SessionKeys, 2>& keys) {
    auto room = std::make_unique<Room>(*this, setup);
    Reservation reservation{MakeId(), room->id, {}};
    for (size_t team = 0; team < 2; ++team) {
        if (setup.players[team].type != ePlayerType::Player) {
            // Filed under the id of the player on the other side; a later match against the
            // computer replaces the entry.
            computerOpponents[setup.players[1 - team].id] = setup.players[team];
            continue;
        }
        reservation.handoffIds[team] = room->seats[team].handoffId = MakeId();
        room->seats[team].keys = keys[team];
    }
    rooms.push_back(std::move(room));
    return reservation;
}

// A match with a result no longer counts, even while its player still sits in the room, and
// neither does a seat whose player has not come yet.
bool GameServer::IsPlaying(uint32_t playerId) const {
    for (const auto& room : rooms)
        for (const int team : {0, 1})
            if (!room->match.result && room->seats[size_t(team)].IsTaken() &&
                room->match.Side(team).player.id == playerId)
                return true;
    return false;
}

const MatchPlayer* GameServer::LastComputerOpponentOf(uint32_t playerId) const {
    const auto found = computerOpponents.find(playerId);
    return found == computerOpponents.end() ? nullptr : &found->second;
}

std::optional<int> GameServer::MsToNextStep() const {
    std::optional<int> least;
    for (const auto& room : rooms) {
        if (room->nextStepMs == 0) continue;
        // A step that is overdue gives 0 and not a negative wait.
        const int left = int(std::max<int64_t>(room->nextStepMs - clock.Ms(), 0));
        least = std::min(least.value_or(left), left);
    }
    return least;
}

void GameServer::Run() {
    // Before it is heard who has gone: they have not left a match that stood still.
    for (const auto& room : rooms)
        if (room->WasHeldUp()) room->BreakOff("the server stood still");
    // An event without a message means that the peer has gone. If it had no seat, there is nothing
    // to do.
    while (const auto event = port.Next()) {
        if (event->message)
            Answer(*event);
        else if (const auto [room, team] = FindSeatOf(event->peer); room)
            room->Try([&] { room->Leave(team); });
    }
    // Steps come after the messages, so an order that has just arrived already counts in the step
    // that is due now.
    for (const auto& room : rooms) room->Try([&] { room->Run(); });
    std::erase_if(rooms, [this](const auto& room) {
        if (!room->HasEnded()) return false;
        for (const Seat& seat : room->seats)
            if (seat.IsTaken()) port.Disconnect(seat.peer);
        return true;
    });
    port.Flush();
}

// Without a match the room is null and the team 0, so callers must look at the room before they
// use the team.
std::pair<GameServer::Room*, int> GameServer::FindSeat(const auto& isIt) const {
    for (const auto& room : rooms)
        for (const int team : {0, 1})
            if (isIt(*room, room->seats[size_t(team)])) return {room.get(), team};
    return {};
}

std::pair<GameServer::Room*, int> GameServer::FindSeatOf(int peer) const {
    return FindSeat([peer](const Room&, const Seat& seat) { return seat.peer == peer; });
}

// The first three kinds come from peers that need not have a seat yet. Everything else is passed
// on only for a peer that has one, and is otherwise dropped.
void GameServer::Answer(const MatchPort::Event& event) {
    const fb::NetMessageTable& message = *event.message;
    using enum fb::NetMessageType;
    switch (message.Data_type()) {
    case NetMatchChallengeResponse: {   // who it is, the number in its next message tells
        MessageBuilder accepted;
        port.Send(event.peer,
                  accepted.Finish(fb::CreateNetMatchConnectionAcceptedDirect(accepted, SERVER_NAME)));
        return;
    }
    case NetMultiJoinRoomRequest:
        if (const auto* request = message.Data_as_NetMultiJoinRoomRequest()) Join(event.peer, *request);
        return;
    case NetMultiRejoinRoomRequest:
        if (const auto* request = message.Data_as_NetMultiRejoinRoomRequest()) Rejoin(event.peer, *request);
        return;
    default: break;
    }
    if (const auto [room, team] = FindSeatOf(event.peer); room) room->Try([&] { room->Take(team, message); });
}

static flatbuffers::Offset<fb::CardInst> WriteCard(MessageBuilder& message, const MatchCard& card) {
    return fb::CreateCardInst(message, card.cardDefId, card.level);
}

static flatbuffers::Offset<fb::PlayerData> WriteSide(MessageBuilder& message, const MatchSide& side,
                                                     int team) {
    const MatchPlayer& player = side.player;
    std::vector<flatbuffers::Offset<fb::CardInst>> equipped;
    // The list has the same length for every deck: missing places are filled with an empty card.
    for (size_t i = 0; i < TeamInst::SLOTS; ++i)
        equipped.push_back(WriteCard(message, i < player.deck.size() ? player.deck[i] : MatchCard()));
    std::vector<flatbuffers::Offset<fb::CardButtonData>> cards;
    std::vector<flatbuffers::Offset<fb::AbilityButtonData>> abilities;
    // One index serves both lists, so a side needs at least as many ability slots as card slots. A
    // slot without an ability is sent with id 0.
    for (size_t i = 0; i < side.cards.size(); ++i) {
        cards.push_back(fb::CreateCardButtonData(message, int8_t(i), side.cards[i].card.cardDefId,
                                                 side.cards[i].coolDown));
        const AbilitySlot& ability = side.abilities[i];
        abilities.push_back(fb::CreateAbilityButtonData(message, int8_t(i), ability.def ? ability.def->id : 0,
                                                        ability.coolDown, ability.canUse));
    }
    // Strings, vectors and nested tables have to be finished before the PlayerDataBuilder starts,
    // for FlatBuffers cannot build one object inside another.
    const auto name = message.CreateString(player.name), facebookId = message.CreateString(player.facebookId);
    const auto hero = WriteCard(message, player.hero), engine = WriteCard(message, player.engine);
    const auto equippedList = message.CreateVector(equipped);
    const auto cardList = message.CreateVector(cards);
    const auto abilityList = message.CreateVector(abilities);
    fb::PlayerDataBuilder data(message);
    data.add_Id(player.id);
    data.add_Team(int8_t(team));
    data.add_Name(name);
    data.add_HeroCardInst(hero);
    data.add_HeroSkinDefId(player.heroSkinDefId);
    data.add_EngineCardInst(engine);
    data.add_EquippedCards(equippedList);
    data.add_ArenaTier(player.tier);
    data.add_TrainingBattlesWon(player.trainingBattlesWon);
    data.add_Trophies(uint64_t(player.trophies));
    data.add_ProfileIconId(player.profileIconId);
    data.add_FacebookId(facebookId);
    data.add_PlayerLevel(player.level);
    data.add_PlayerType(fb::ePlayerType(player.type));
    data.add_AiControlled(player.type == ePlayerType::AI);
    data.add_CardButtons(cardList);
    data.add_AbilityButtons(abilityList);
    return data.Finish();
}

std::pair<GameServer::Room*, int> GameServer::FindReserved(const auto& request) const {
    return FindSeat([&](const Room& room, const Seat& seat) {
        // Without the test for 0, a request that shows 0 would match the computer's seat or one
        // that its player has left. The number of the room has to fit as well.
        return seat.handoffId != 0 && seat.handoffId == request.HandoffId() && room.id == request.RoomId();
    });
}

void GameServer::Join(int peer, const fb::NetMultiJoinRoomRequest& request) {
    const auto [room, team] = FindReserved(request);
    // A taken seat is not handed over here; only Rejoin replaces a connection.
    if (!room || room->seats[size_t(team)].IsTaken()) return port.Disconnect(peer);
    Seat& seat = room->seats[size_t(team)];
    seat.peer = peer;
    port.UseKeys(peer, seat.keys);
    room->match.SetRetaliates(team, request.AutoRetaliate());
    // The first player to come starts the clock of the room. The second must not set it again, or
    // the steps would be put off.
    if (room->nextStepMs == 0) room->nextStepMs = clock.Ms() + STEP_MS;

    MessageBuilder message;
    const auto roomData = fb::CreateRoomData(message, uint16_t(room->match.Setup().arenaId),
                                             fb::eGameMode(room->match.Setup().mode));
    const flatbuffers::Offset<fb::PlayerData> sides[] = {WriteSide(message, room->match.Side(0), 0),
                                                         WriteSide(message, room->match.Side(1), 1)};
    const auto game = fb::CreateGameData(message, roomData, message.CreateVector(sides, 2));
    port.Send(peer,
              message.Finish(fb::CreateNetMultiJoinRoomResponse(message, game, Match::STEPS_PER_SECOND)));
}

// A game that has lost its connection. It keeps the initial key.
void GameServer::Rejoin(int peer, const fb::NetMultiRejoinRoomRequest& request) {
    const auto [room, team] = FindReserved(request);
    if (!room || room->match.result) return port.Disconnect(peer);
    Seat& seat = room->seats[size_t(team)];
    // The old connection may not have been noticed as lost yet. It is dropped before the seat gets
    // the new peer, since afterwards its number would be gone.
    if (seat.IsTaken() && seat.peer != peer) port.Drop(seat.peer);
    seat.peer = peer;
    // The game is treated as if it knew nothing: it gets the introductory snapshots again, and
    // with the told sets empty, each unit and prop in the next one counts as new.
    seat.snapshots = 0;
    seat.toldUnits = seat.toldProps = {};
    room->match.SetReady(team);
    MessageBuilder message;
    port.Send(peer, message.Finish(fb::CreateNetMultiRejoinRoomResponse(message)));
}

void GameServer::Change(const MatchChange& change) {
    for (const auto& room : rooms) {
        room->match.Change(change);
        // A negative silence leaves the room as it is, 0 ends a silence at once, and 2.5 holds
        // back the snapshots for 2500 ms. The match itself goes on.
        if (change.silence >= 0) room->silentUntilMs = clock.Ms() + int64_t(change.silence * 1000);
    }
}

void GameServer::Room::Run() {
    if (nextStepMs == 0) return;
    const int64_t now = server.clock.Ms();
    // If the next step was due 900 ms ago, it is moved to 500 ms ago: 400 ms are skipped for good,
    // and the loop makes up for the rest.
    nextStepMs = std::max(nextStepMs, now - MOST_LATE_MS);
    for (; nextStepMs <= now && !match.IsOver(); nextStepMs += STEP_MS) Step();
}

bool GameServer::Room::HasEnded() const {
    const bool mayCome = server.clock.Ms() - reservedMs <= JOIN_MS;
    // An empty seat keeps the room alive only while its player may still come. Leave clears the
    // handoffId, so a player who has left does not hold it for the remaining time.
    return match.IsOver() || std::ranges::none_of(seats, [&](const Seat& seat) {
               return seat.IsTaken() || (seat.handoffId != 0 && mayCome);
           });
}

// The team is that of the sender's seat and is not read from the message, so a player can give
// orders only for his own side. An order without a position gets (0, 0).
void GameServer::Room::Take(int team, const fb::NetMessageTable& message) {
    if (message.Data_type() == fb::NetMessageType::ClientReadyRequest) return match.SetReady(team);
    const auto* order = message.Data_as_GameInput();
    if (!order) return;
    const fb::GameInput& input = *order;
    const Vec2 place = input.ClickPos() ? Vec2(input.ClickPos()->X(), input.ClickPos()->Y()) : Vec2(0);
    using enum fb::eGameInputType;
    switch (input.InputType()) {
    case Click: return match.MoveHero(team, place);
    case UseCard: return match.UseCard(team, input.TeamFighterIndex(), place);
    case UseAbility: return match.UseAbility(team, input.AbilityIndex());
    case Emote: return match.ShowEmote(team, input.EmoteId());
    case ClickedUnit: return match.ChooseTarget(team, input.ClickedUnitId());
    case ClosedTutorialTips: return match.CloseTips();
    case LeaveTestDeck:
        if (match.Setup().mode == eGameMode::TestDeck) match.GiveUp(team);
        return;
    default: return;
    }
}

// Who leaves has lost there and then, but for lessons. The computer plays on for who stays.
void GameServer::Room::Leave(int team) {
    const bool isLesson =
        match.Side(team).player.trainingBattlesWon < DefManager::globalGameDefs->TrainingBattles();
    // Has to come before the seat is cleared, because Count passes over seats that are not taken.
    // For the same reason Report does not count this player a second time. A lesson that would be
    // lost is not counted.
    if (match.Phase() < eGameState::PostMatch && !(isLesson && match.OutcomeFor(team).lost)) Count({team});
    seats[size_t(team)] = {};
    match.SetReady(team, false);
}

void GameServer::Room::Step() {
    // The result stays set in the steps that follow, so only the step in which it appears may
    // report it.
    const bool wasDecided = match.result.has_value();
    match.Step();
    if (match.result && !wasDecided) Report();   // before the players hear of it: they ask for it at once
    SendSnapshots();
}

// Adds the match to the accounts of those of them who are there, and answers their trophies.
std::array<int, 2> GameServer::Room::Count(std::initializer_list<int> teams) {
    std::array<int, 2> trophies{};
    try {
        server.accounts.Together([&] {
            for (const int team : teams) {
                const Ptr<Account> account = seats[size_t(team)].IsTaken()
                                                 ? server.accounts.Find(match.Side(team).player.id)
                                                 : nullptr;
                if (!account) continue;
                PassTime(*account, server.clock.UnixSeconds());
                trophies[size_t(team)] = AddMatchOutcome(*account, match.OutcomeFor(team));
                server.accounts.Save(account);
            }
        });
    } catch (const std::exception& error) {
        // If the first account already had its trophies and the second one threw, the first must
        // not be shown a gain either. The error is caught here so that it does not reach Try,
        // which would break off the match.
        trophies = {};
        server.writeLog("match " + std::to_string(id) + " counts for nobody: " + error.what());
    }
    return trophies;
}

void GameServer::Room::Report() {
    MatchResult& result = *match.result;
    // Filled in for the seats that are taken; the loop then mirrors the others, so that 30 won by
    // a player shows as -30 for the computer.
    result.trophies = Count({0, 1});
    // The computer, also in the place of a player, is shown to win what its opponent loses, and the other way round.
    for (const size_t team : {0u, 1u})
        if (!seats[team].IsTaken()) result.trophies[team] = -result.trophies[1 - team];
    server.writeLog(
        "match " + std::to_string(id) + ": " +
        (result.winningTeam < 0 ? "a draw" : "won by " + match.Side(result.winningTeam).player.name) +
        " after " + std::to_string(int(result.seconds)) + " s");
}

// What no later snapshot tells again.
static bool TellsOnce(const MatchUpdate& update) {
    return !update.emotes.empty() || std::ranges::any_of(update.units, &MatchUpdate::Unit::isDead) ||
           std::ranges::any_of(update.playerInfos, [](auto& player) { return !player.castSpells.empty(); });
}

// Compares an update with the one before and remembers it. After units 3 and 7, an update with 3
// and 9 is news because of 9; that 7 is missing is not.
bool GameServer::Seat::Learns(const MatchUpdate& update) {
    const auto before = std::exchange(toldUnits, {});
    for (const auto& unit : update.units) toldUnits.set(unit.unitId);
    const auto propsBefore = std::exchange(toldProps, {});
    // Prop ids may exceed the size of the set and wrap around: 300 is kept as 44.
    for (const auto& prop : update.props) toldProps.set(prop.id % toldProps.size());
    // Both sets are already replaced at this point, so it does no harm that the comparison stops
    // at the first news.
    return std::exchange(toldPhase, update.gameState) != update.gameState || (toldUnits & ~before).any() ||
           (toldProps & ~propsBefore).any();
}

void GameServer::Room::SendSnapshots() {
    ++packetId;
    if (server.clock.Ms() < silentUntilMs) return;
    for (const int team : {0, 1}) {
        Seat& seat = seats[size_t(team)];
        if (!seat.IsTaken() || !match.Side(team).isReady || match.Phase() == eGameState::LoadingMatch ||
            match.IsOver())
            continue;
        // The answer to a played card goes out ahead of the snapshot of the same step.
        if (const int slot = match.Side(team).playedSlot; slot >= 0) {
            MessageBuilder message;
            server.port.Send(seat.peer,
                             message.Finish(fb::CreateSummonTeamFighterResponse(message, true, slot)));
        }
        // The count rises with each snapshot that is described, so the first 20 are introductory
        // and the 21st is not.
        Describe(match, team, ++seat.snapshots <= INTRODUCED, update);
        update.packetId = packetId;
        update.Write(server.packet);
        // Learns has to stand first: behind TellsOnce it would be skipped whenever that is true,
        // and the seat would not remember this snapshot.
        const bool mustArrive = seat.Learns(update) || TellsOnce(update);
        // The buffer is shared by all rooms and is written anew for each seat, as each team gets
        // its own description.
        server.port.Send(seat.peer, server.packet, ePacketKind::Snapshot, !mustArrive);
    }
}
