#include "duel/Duellist.hpp"
#include "account/GameServiceRecords.hpp"
#include "account/LoginRecords.hpp"
#include "account/PlayerManager.hpp"
#include "app/BuildSettings.hpp"
#include "app/Morvane.hpp"
#include "net/match/ConnectionState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MessageBuilder.hpp"
#include "platform/KivPlatform.hpp"
#include <cstdio>

constexpr float LOADING_SECONDS = 4;   // what a game needs until its battle screen is there
constexpr float MOVE_SECONDS = 1;      // between two orders to the hero

static std::array<int, 3> OutcomesOf(const PlayerClientData& player) { return {player.wins, player.losses, player.draws}; }

Duellist::Duellist(const std::string& serverUrl, int matches) : matchesLeft(matches) {
    connection.OnServerEvent.Add(this, &Duellist::OnEvent);
    connection.OnStateChange.Add(this, &Duellist::OnStateChange);
    KivApiServer::Initialize(serverUrl, API_VERSION, this);
    KivPlatform::Instance().InitPlatform();
    LogIn([this](const auto& player) {
        KivApiServer::SetPlayerIdAndToken(player->id, player->authToken);
        PlayerManager::Initialize(player);
        outcomes = OutcomesOf(*player);
        FindServers();
    });
}

void Duellist::LogIn(std::function<void(const Ptr<PlayerClientData>&)> loggedIn) {
    KivPlatform::Instance().ServerLogin(
        [loggedIn](const Ptr<PlayerClientData>& player, const NewAccountData& account) {
            if (account.isNew) KivPlatform::Instance().CreateNewSaveFile(account.guid, account.isLinked);
            loggedIn(player);
        },
        [this] { Fail("the login was refused"); });
}

void Duellist::FindServers() {
    KivApiServer::SendRequest<GetServerListResponse>(
        "game/getServers", Ptr<BaseServerRequest>::Make(), [this](GetServerListResponse& answer) { TakeServers(answer); },
        [this] { Fail("no list of servers came"); });
}

// The account must tell of the same winners.
void Duellist::CheckAccount() {
    LogIn([this](const auto& player) {
        isChecked = true;
        if (OutcomesOf(*player) != outcomes) Fail("the account has other results");
    });
}

void Duellist::TakeServers(const GetServerListResponse& answer) {
    servers = answer.serverData.matchMakingServers;
    connection.FindBestServerFromPing(servers);
    isSearching = true;
}

void Duellist::Tick(float dt) {
    if (isSearching && !connection.pingInProgress) {
        isSearching = false;
        connection.ConnectToBestServer(servers, "");
    }
    connection.Tick(dt);
    untilMove -= dt;
    if (untilReady <= 0) return;
    untilReady -= dt;
    if (untilReady > 0) return;
    MessageBuilder message;
    connection.Send(message.Finish(fb::CreateClientReadyRequest(message)));
}

void Duellist::OnEvent(eServerConnectionEvent event, ConnectionState&) {
    if (event != eServerConnectionEvent::Connect) Fail("the connection ended: " + std::string(NameOf(event)));
}

void Duellist::OnStateChange(ConnectionState& state, ConnectionState&) {
    const auto room = dynamic_cast<JoinMultiServerState*>(&state);
    if (!room) return;
    room->OnJoinedRoom = [this](const auto& answer) { Join(*answer); };
    room->OnReceiveNetPacket = [this](ByteView packet) { OnNetPacket(packet); };
    room->OnSummonTeamFighter = [this](const auto& answer) { cardsPlayed += answer.Summoned(); };
}

void Duellist::Join(const fb::NetMultiJoinRoomResponse& answer) {
    for (const fb::PlayerData* player : *answer.GameData()->PlayerData()) {
        if (player->Id() == PlayerManager::PlayerId()) teamId = player->Team();
    }
    connection.battle = self;
    units = {};
    hasResults = false;
    snapshots = cardsPlayed = 0;
    since = Clock::time;
    untilReady = LOADING_SECONDS;
}

void Duellist::OnNetPacket(ByteView packet) {
    if (!MatchUpdate::IsMatchUpdate(packet) || hasResults) return;
    if (!update.Read(packet)) {
        Fail("a snapshot could not be read");
        return;
    }
    ++snapshots;
    for (const auto& unit : update.units) Remember(unit);
    if (update.matchEndData) {
        TellResults(*update.matchEndData);
        return;
    }
    if (update.gameState != eGameState::Match && update.gameState != eGameState::Overtime) return;
    for (const auto& player : update.playerInfos) {
        if (player.playerId == PlayerManager::PlayerId()) Play(player);
    }
}

void Duellist::Remember(const MatchUpdate::Unit& unit) {
    Seen& seen = units[unit.unitId];
    if (unit.serializedState.createFrame) seen = {true, unit.teamId, unit.unitType, unit.position};
    if (unit.serializedState.positionChanged && !unit.isAttached) seen.position = unit.position;
    if (unit.isDead) seen.isAlive = false;
}

const Duellist::Seen* Duellist::Nearest() const {
    const auto hero = std::ranges::find_if(
        units, [&](const Seen& unit) { return unit.isAlive && unit.teamId == teamId && unit.type == UnitType::Ruvududo; });
    if (hero == units.end()) return nullptr;
    const Seen* nearest = nullptr;
    const auto distance = [&](const Seen& unit) { return glm::distance(unit.position, hero->position); };
    for (const Seen& unit : units) {
        if (unit.isAlive && unit.teamId != teamId && (!nearest || distance(unit) < distance(*nearest))) nearest = &unit;
    }
    return nearest;
}

// Whatever can be used is used at once, on the nearest enemy; the hero walks there.
void Duellist::Play(const MatchUpdate::PlayerInfo& own) {
    if (untilMove > 0) return;
    const Seen* enemy = Nearest();
    if (!enemy) return;
    untilMove = MOVE_SECONDS;
    const fb::vec2 place(enemy->position.x, enemy->position.z);
    const auto send = [&](fb::eGameInputType type, int card, int ability) {
        MessageBuilder message;
        connection.Send(message.Finish(fb::CreateGameInput(message, type, card, ability, &place)));
    };
    for (const auto& card : own.tfSpawnData) {
        if (!card.canUse) continue;
        send(fb::eGameInputType::UseCard, int(card.slotIndex), 0);
        break;   // the next one may be too dear now
    }
    for (const auto& ability : own.abilityData) {
        if (ability.canUse) send(fb::eGameInputType::UseAbility, 0, int(ability.slotIndex));
    }
    send(fb::eGameInputType::Click, 0, 0);
}

void Duellist::TellResults(const MatchUpdate::MatchEndData& end) {
    hasResults = true;
    const auto& own = end.Team0Data.PlayerId == PlayerManager::PlayerId() ? end.Team0Data : end.Team1Data;
    const auto& other = &own == &end.Team0Data ? end.Team1Data : end.Team0Data;
    const int outcome = end.winningTeam == -1 ? 2 : end.winningTeam == own.Team ? 0 : 1;
    ++outcomes[size_t(outcome)];
    const std::string opponent = other.PlayerType == ePlayerType::Player ? "player " + std::to_string(other.PlayerId) : "the computer";
    std::printf("player %u %s %u:%u against %s after %.0f s, %+d trophies (%d cards, %d snapshots)\n", own.PlayerId,
                std::array{"won", "lost", "drew"}[size_t(outcome)], own.HeroKOs, other.HeroKOs, opponent.c_str(),
                Clock::time - since, own.TrophyDelta, cardsPlayed, snapshots);
    std::fflush(stdout);
    if (--matchesLeft > 0) isSearching = true;
    else CheckAccount();
}

void Duellist::Fail(const std::string& why) {
    if (std::exchange(failed, true)) return;
    std::fprintf(stderr, "player %u: %s\n", PlayerManager::PlayerId(), why.c_str());
    for (const std::string& line : Morvane::debugLog) std::fprintf(stderr, "    %s\n", line.c_str());
}
