#include "server/matches/GameServer.hpp"
#include "definitions/AbilityDef.hpp"
#include "net/match/MatchUpdate.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/matches/Match.hpp"
#include "server/matches/MatchSnapshot.hpp"
#include "server/matches/MatchStaging.hpp"
#include <random>

constexpr int MOST_PEERS = 256;
constexpr int STEP_MS = 1000 / Match::STEPS_PER_SECOND;
constexpr int MOST_LATE_MS = 500;   // a server that was held up longer does not catch up
constexpr int JOIN_MS = 30000;      // a room is kept for its players
constexpr int INTRODUCED = 20;      // snapshots, until a game surely knows what is there
constexpr const char* SERVER_NAME = "Hearthside";

struct GameServer::Room {
    explicit Room(const MatchSetup& setup) : match(setup) {}

    uint64_t id = 0;
    Match match;
    std::array<Seat, 2> seats;
    int64_t reservedMs = 0;
    int64_t nextStepMs = 0;   // 0: nobody has come yet
    uint64_t packetId = 0;
    int64_t silentUntilMs = 0;   // a developer wants it so
    MatchUpdate update;

    bool HasPlayers() const { return seats[0].peer >= 0 || seats[1].peer >= 0; }
};

GameServer::GameServer(AccountStore& accounts, const ServerClock& clock, WriteLog writeLog)
    : accounts(accounts), clock(clock), writeLog(std::move(writeLog)), port(MOST_PEERS, clock) {}

GameServer::~GameServer() = default;

// Nobody can guess it from others: it is all that a game shows to take its seat.
static uint64_t MakeId() {
    std::random_device secret;
    return uint64_t(secret()) << 32 | secret() | 1;
}

Reservation GameServer::Reserve(const MatchSetup& setup, const std::array<SessionKeys, 2>& keys) {
    auto room = std::make_unique<Room>(setup);
    room->id = ++lastRoomId;
    room->reservedMs = clock.Ms();
    Reservation reservation{MakeId(), room->id, {}};
    for (size_t team = 0; team < 2; ++team) {
        reservation.handoffIds[team] = room->seats[team].handoffId = MakeId();
        room->seats[team].keys = keys[team];
    }
    rooms.push_back(std::move(room));
    if (setup.players[1].type != ePlayerType::Player)
        computerOpponents[setup.players[0].id] = setup.players[1];
    return reservation;
}

bool GameServer::IsPlaying(uint32_t playerId) const {
    for (const auto& room : rooms)
        for (int team = 0; team < 2; ++team)
            if (room->seats[size_t(team)].peer >= 0 && room->match.Side(team).player.id == playerId)
                return !room->match.result;
    return false;
}

bool GameServer::HasUndecided(uint32_t playerId) const {
    for (const auto& room : rooms)
        for (const int team : {0, 1})
            if (room->seats[size_t(team)].hasJoined && room->match.Side(team).player.id == playerId &&
                !room->match.result)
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
        const int left = int(std::max<int64_t>(room->nextStepMs - clock.Ms(), 0));
        least = std::min(least.value_or(left), left);
    }
    return least;
}

void GameServer::Run() {
    while (const auto event = port.Next()) {
        if (event->message)
            Answer(*event);
        else
            Leave(event->peer);
    }
    const int64_t now = clock.Ms();
    for (const auto& room : rooms) {
        if (room->nextStepMs == 0) continue;
        room->nextStepMs = std::max(room->nextStepMs, now - MOST_LATE_MS);
        for (; room->nextStepMs <= now && !room->match.IsOver(); room->nextStepMs += STEP_MS) Step(*room);
    }
    std::erase_if(rooms, [&](const auto& room) {
        const bool nobodyCame = room->nextStepMs == 0 && now - room->reservedMs > JOIN_MS;
        const bool isOver = room->match.IsOver() || (room->match.result && !room->HasPlayers());
        if (!nobodyCame && !isOver) return false;
        for (const Seat& seat : room->seats) {
            if (seat.peer >= 0) port.Disconnect(seat.peer);
        }
        return true;
    });
    port.Flush();
}

std::pair<GameServer::Room*, int> GameServer::FindSeat(uint64_t handoffId) {
    for (const auto& room : rooms) {
        for (const int team : {0, 1}) {
            if (handoffId != 0 && room->seats[size_t(team)].handoffId == handoffId) return {room.get(), team};
        }
    }
    return {};
}

std::pair<GameServer::Room*, int> GameServer::FindSeatOf(int peer) {
    for (const auto& room : rooms) {
        for (const int team : {0, 1}) {
            if (room->seats[size_t(team)].peer == peer) return {room.get(), team};
        }
    }
    return {};
}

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
    const auto [room, team] = FindSeatOf(event.peer);
    if (!room) return;
    if (message.Data_type() == ClientReadyRequest) {
        room->seats[size_t(team)].isWatching = true;
        room->match.SetReady(team);
    } else if (const auto* input = message.Data_as_GameInput()) {
        Take(*room, team, *input);
    }
}

static flatbuffers::Offset<fb::CardInst> WriteCard(MessageBuilder& message, const MatchCard& card) {
    return fb::CreateCardInst(message, card.cardDefId, card.level);
}

static flatbuffers::Offset<fb::PlayerData> WriteSide(MessageBuilder& message, const MatchSide& side,
                                                     int team) {
    const MatchPlayer& player = side.player;
    std::vector<flatbuffers::Offset<fb::CardInst>> equipped;
    for (size_t i = 0; i < 6; ++i)
        equipped.push_back(WriteCard(message, i < player.deck.size() ? player.deck[i] : MatchCard()));
    std::vector<flatbuffers::Offset<fb::CardButtonData>> cards;
    std::vector<flatbuffers::Offset<fb::AbilityButtonData>> abilities;
    for (size_t i = 0; i < side.cards.size(); ++i) {
        cards.push_back(fb::CreateCardButtonData(message, int8_t(i), side.cards[i].card.cardDefId,
                                                 side.cards[i].coolDown));
        const AbilitySlot& ability = side.abilities[i];
        abilities.push_back(fb::CreateAbilityButtonData(message, int8_t(i), ability.def ? ability.def->id : 0,
                                                        ability.coolDown, ability.canUse));
    }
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

void GameServer::Join(int peer, const fb::NetMultiJoinRoomRequest& request) {
    const auto [room, team] = FindSeat(request.HandoffId());
    if (!room || room->id != request.RoomId() || room->seats[size_t(team)].peer >= 0)
        return port.Disconnect(peer);
    Seat& seat = room->seats[size_t(team)];
    seat.peer = peer;
    seat.hasJoined = true;
    port.UseKeys(peer, seat.keys);
    room->match.SetRetaliates(team, request.AutoRetaliate());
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
    const auto [room, team] = FindSeat(request.HandoffId());
    if (!room || room->id != request.RoomId() || room->match.result) return port.Disconnect(peer);
    Seat& seat = room->seats[size_t(team)];
    if (seat.peer >= 0 && seat.peer != peer) port.Drop(seat.peer);
    seat.peer = peer;
    seat.isWatching = true;
    seat.snapshots = 0;
    seat.toldUnits = seat.toldProps = {};
    room->match.LetComputerPlay(team, false);
    MessageBuilder message;
    port.Send(peer, message.Finish(fb::CreateNetMultiRejoinRoomResponse(message)));
}

void GameServer::Take(Room& room, int team, const fb::GameInput& input) {
    const Vec2 place = input.ClickPos() ? Vec2(input.ClickPos()->X(), input.ClickPos()->Y()) : Vec2(0);
    using enum fb::eGameInputType;
    switch (input.InputType()) {
    case Click: return room.match.MoveHero(team, place);
    case UseCard: return room.match.UseCard(team, input.TeamFighterIndex(), place);
    case UseAbility: return room.match.UseAbility(team, input.AbilityIndex());
    case Emote: return room.match.ShowEmote(team, input.EmoteId());
    case ClickedUnit: return room.match.ChooseTarget(team, input.ClickedUnitId());
    case ClosedTutorialTips: return room.match.CloseTips();
    case LeaveTestDeck:
        if (room.match.Setup().mode == eGameMode::TestDeck) room.match.GiveUp(team);
        return;
    default: return;
    }
}

void GameServer::Leave(int peer) {
    const auto [room, team] = FindSeatOf(peer);
    if (!room) return;
    room->seats[size_t(team)].peer = -1;
    room->seats[size_t(team)].isWatching = false;
    if (room->match.result) return;
    if (!room->HasPlayers() && room->match.Phase() < eGameState::Match) return room->match.Cancel();
    // Between two players it is played to its end, whoever leaves, and whenever: nobody wins by staying or by going.
    if (room->match.Side(1 - team).player.type == ePlayerType::Player)
        return room->match.LetComputerPlay(team, true);
    room->match.GiveUp(team);
    Report(*room);
}

void GameServer::Step(Room& room) {
    const bool wasDecided = room.match.result.has_value();
    room.match.Step();
    if (room.match.result && !wasDecided)
        Report(room);   // before the players hear of it: they ask for it at once
    SendSnapshots(room);
}

void GameServer::Change(const MatchChange& change) {
    for (const auto& room : rooms) {
        room->match.Change(change);
        if (change.silence >= 0) room->silentUntilMs = clock.Ms() + int64_t(change.silence * 1000);
    }
}

void GameServer::SaveOutcomes(Room& room) {
    MatchResult& result = *room.match.result;
    for (const int team : {0, 1}) {
        if (!room.seats[size_t(team)].hasJoined) continue;
        const MatchPlayer& player = room.match.Side(team).player;
        const Ptr<Account> account = player.type == ePlayerType::Player ? accounts.Find(player.id) : nullptr;
        if (!account) continue;
        PassTime(*account, clock.UnixSeconds());
        result.trophies[size_t(team)] = AddMatchOutcome(*account, room.match.OutcomeFor(team));
        accounts.Save(account);
    }
}

void GameServer::Report(Room& room) {
    MatchResult& result = *room.match.result;
    try {
        accounts.Together([&] { SaveOutcomes(room); });
    } catch (const std::exception& error) {
        result.trophies = {};
        writeLog("match " + std::to_string(room.id) + " counts for nobody: " + error.what());
    }
    // The computer has no account: it is shown to win what its opponent loses, and the other way round.
    for (const size_t team : {0u, 1u})
        if (room.match.Side(int(team)).player.type != ePlayerType::Player)
            result.trophies[team] = -result.trophies[1 - team];
    writeLog(
        "match " + std::to_string(room.id) + ": " +
        (result.winningTeam < 0 ? "a draw" : "won by " + room.match.Side(result.winningTeam).player.name) +
        " after " + std::to_string(int(result.seconds)) + " s");
}

// What no later snapshot tells again.
static bool TellsOnce(const MatchUpdate& update) {
    return !update.emotes.empty() || std::ranges::any_of(update.units, &MatchUpdate::Unit::isDead) ||
           std::ranges::any_of(update.playerInfos, [](auto& player) { return !player.castSpells.empty(); });
}

bool GameServer::Seat::Learns(const MatchUpdate& update) {
    const auto before = std::exchange(toldUnits, {});
    for (const auto& unit : update.units) toldUnits.set(unit.unitId);
    const auto propsBefore = std::exchange(toldProps, {});
    for (const auto& prop : update.props) toldProps.set(prop.id % toldProps.size());
    return std::exchange(toldPhase, update.gameState) != update.gameState || (toldUnits & ~before).any() ||
           (toldProps & ~propsBefore).any();
}

void GameServer::SendSnapshots(Room& room) {
    ++room.packetId;
    if (clock.Ms() < room.silentUntilMs) return;
    for (const int team : {0, 1}) {
        Seat& seat = room.seats[size_t(team)];
        if (!seat.isWatching || room.match.Phase() == eGameState::LoadingMatch || room.match.IsOver())
            continue;
        if (const int slot = room.match.Side(team).playedSlot; slot >= 0) {
            MessageBuilder message;
            port.Send(seat.peer, message.Finish(fb::CreateSummonTeamFighterResponse(message, true, slot)));
        }
        Describe(room.match, team, ++seat.snapshots <= INTRODUCED, room.update);
        room.update.packetId = room.packetId;
        room.update.Write(packet);
        const bool mustArrive = seat.Learns(room.update) || TellsOnce(room.update);
        port.Send(seat.peer, packet, ePacketKind::Snapshot, !mustArrive);
    }
}
