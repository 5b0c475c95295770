/*
 * Plays matches on a server as a player without a screen and checks that the account counts them
 * as they ended. The constructor logs in and asks for servers; from then on Tick drives the
 * connection, whose callbacks for events, states and packets move the duel through its phases. A
 * match goes from the search or a friend's challenge over joining and loading to the battle, whose
 * snapshots are answered with orders. After the last match the results of the account are compared
 * with those counted here.
 */
#include "duel/Duellist.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/LoginRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "app/BuildSettings.hpp"
#include "core/DebugLog.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/WebRequest.hpp"
#include "net/match/ConnectToMatchServerState.hpp"
#include "net/match/JoinMultiServerState.hpp"
#include "net/match/MessageBuilder.hpp"
#include "platform/KivPlatform.hpp"
#include <cstdio>
#include <fstream>

KV_ENUM(eDuelPhase, None, Ping, Search, Join, Versus, Match)

constexpr float LOADING_SECONDS = 4;    // what a game needs until its battle screen is there
constexpr float MOVE_SECONDS = 1;       // between two orders to the hero
constexpr float QUESTION_SECONDS = 1;   // between two questions to the account server
constexpr int MANY_WINS = 100;          // enough to meet other players

// The order of wins, losses and draws is shared with TellResults, which counts by index, and with
// CheckAccount, which compares the whole array.
static std::array<int, 3> OutcomesOf(const PlayerClientData& player) {
    return {player.wins, player.losses, player.draws};
}

Duellist::Duellist(const std::string& serverUrl, const DuelPlan& plan) : plan(plan), serverUrl(serverUrl) {
    connection.OnServerEvent.Add(this, &Duellist::OnEvent);
    connection.OnStateChange.Add(this, &Duellist::OnStateChange);
    KivApiServer::Initialize(serverUrl, API_VERSION, this);
    KivPlatform::Instance().InitPlatform();
    LogIn([this](const auto& player) {
        KivApiServer::SetPlayerIdAndToken(player->id, player->authToken);
        PlayerManager::Initialize(player);
        outcomes = OutcomesOf(*player);
        if (this->plan.isExperienced && player->wins < MANY_WINS) {
            // The count here is raised along with that of the server, or CheckAccount would find a
            // difference: with 3 wins at login both go on from 100. Losses and draws stay as they
            // are.
            outcomes[0] = MANY_WINS;
            TellServer("account " + std::to_string(player->id) + " {\"wins\": " + std::to_string(MANY_WINS) +
                       '}');
        }
        // Of the two friends the one who waits leaves the code, and the one who challenges reads
        // it in MeetFriend. The stream is a temporary, so the file is closed at the end of the
        // statement.
        if (!this->plan.friendFile.empty() && !this->plan.challenges)
            std::ofstream(this->plan.friendFile) << player->playerCode;
        FindServers();
    });
}

Duellist::~Duellist() = default;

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
        "game/getServers", Ptr<BaseServerRequest>::Make(),
        [this](GetServerListResponse& answer) { TakeServers(answer); },
        [this] { Fail("no list of servers came"); });
}

// The account must tell of the same winners.
void Duellist::CheckAccount() {
    LogIn([this](const auto& player) {
        KivApiServer::SetPlayerIdAndToken(player->id, player->authToken);
        KivApiServer::SendRequest<MatchResultsResponse>(
            "player/checkMatchResults", Ptr<AuthenticatedServerRequest>::Make(),
            [this](MatchResultsResponse& answer) {
                isDone = true;
                // outcomes began with the account's totals at login and grew with each regular
                // match, so totals are compared: 5 wins at login and 2 more need 7 here.
                if (std::array{answer.newWins, answer.newLosses, answer.newDraws} != outcomes)
                    Fail("the account has other results");
            },
            [this] { Fail("no results came"); });
    });
}

void Duellist::TakeServers(const GetServerListResponse& answer) {
    servers = answer.serverData.matchMakingServers;
    connection.FindBestServerFromPing(servers);
    isSearching = true;
    Reach(eDuelPhase::Ping);
}

void Duellist::Search() {
    // Cleared first: Tick would otherwise search again, and OnEvent takes a break in the
    // connection for a lost server only while this is false.
    isSearching = false;
    if (connection.challengeData)
        connection.StartDirectChallenge();
    else
        connection.ConnectToBestServer(servers, "");
}

// The friend has left a code, which is opened like the link that friends send.
void Duellist::MeetFriend() {
    const auto request = Ptr<HandleFriendLinkRequest>::Make();
    std::ifstream(plan.friendFile) >> request->friendCode;
    KivApiServer::SendRequest<HandleFriendLinkResponse>("friends/handleFriendLink", request,
                                                        [this](HandleFriendLinkResponse& answer) {
                                                            // Without a friend in the answer friendId stays 0,
                                                            // and SendChallenge comes here again at the next
                                                            // question. That covers the time until the other one
                                                            // has written the file.
                                                            if (!answer.friendData->friends.empty())
                                                                friendId = answer.friendData->friends[0]->id;
                                                        });
}

void Duellist::AskForChallenges() {
    KivApiServer::SendRequest<FetchFriendsPresenceDataResponse>(
        "friends/ping", Ptr<AuthenticatedServerRequest>::Make(),
        [this](FetchFriendsPresenceDataResponse& answer) {
            const auto& challenges = answer.friendPingData->challenges;
            if (!challenges.empty()) connection.challengeData = challenges[0];
        });
}

void Duellist::SendChallenge() {
    // The first rounds are spent on finding the friend; the challenge goes out in a later one,
    // once an answer has set friendId.
    if (friendId == 0) return MeetFriend();
    const auto request = Ptr<SendFriendChallengeRequest>::Make();
    request->friendId = friendId;
    const ServerSettings& server = servers.at(size_t(connection.bestServerIndex));
    request->serverAddress = server.serverAddress;
    request->serverPort = server.serverPort;
    KivApiServer::SendRequest<SendFriendChallengeResponse>(
        "friends/sendChallenge", request, [this](SendFriendChallengeResponse& answer) {
            if (answer.createdChallenge) connection.challengeData = answer.challengeData;
        });
}

void Duellist::Tick(float dt) {
    // Reach is called from within callbacks of the connection, so the plan is carried out here,
    // outside of them. The flag is cleared at once, so that each phase reached is acted on a
    // single time.
    if (std::exchange(isNewPhase, false)) DoAsPlanned();
    if (isSearching && !connection.pingInProgress) {
        untilQuestion -= dt;
        if (plan.friendFile.empty() || connection.challengeData) {
            Search();
        } else if (untilQuestion <= 0) {
            untilQuestion = QUESTION_SECONDS;
            plan.challenges ? SendChallenge() : AskForChallenges();
        }
    }
    connection.Tick(dt);
    untilMove -= dt;
    // Zero or less means that no battle is awaited. Join sets it to 4, and the tick that brings it
    // down to zero starts the battle once: with a dt of 0.5 that is the eighth.
    if (untilReady <= 0) return;
    untilReady -= dt;
    if (untilReady <= 0) StartBattle();
}

void Duellist::Reach(eDuelPhase next) {
    phase = next;
    isNewPhase = true;
}

void Duellist::DoAsPlanned() {
    if (phase == plan.crashes) {
        TellServer("end");
    } else if (phase == plan.leaves) {
        // Forgotten after one use, so that the next search can go past this phase. isLeaving is
        // set before GiveUp, so that OnEvent knows the leaving as planned even if the event comes
        // during the call.
        plan.leaves = eDuelPhase::None;
        isLeaving = true;
        connection.State().GiveUp();
    }
}

void Duellist::TellServer(const std::string& words) {
    told = std::make_unique<WebRequest>(WebRequest::Post(
        serverUrl + "/dev", Bytes(words.begin(), words.end()), {"Content-Type: text/plain"}));
}

void Duellist::OnEvent(eServerConnectionEvent event, ConnectionState& from) {
    // isLeaving is only used up by LeftMatchMaking, as && leaves the exchange out for other
    // events. Apart from Connect and a planned leaving, what comes while a search is still to
    // start is ignored, and otherwise it counts as the loss of the server.
    if (event == eServerConnectionEvent::Connect) {
        if (!dynamic_cast<ConnectToMatchServerState*>(&from)) return;
        metOn = connection.connectedToServerName;
        Reach(eDuelPhase::Search);
    } else if (event == eServerConnectionEvent::LeftMatchMaking && std::exchange(isLeaving, false)) {
        Tell("gave up in phase " + std::string(NameOf(phase)));
        connection.EndChallenge();
        connection.battle.reset();
        isSearching = true;
    } else if (!isSearching) {
        ServerIsLost();
    }
}

void Duellist::ServerIsLost() {
    // Once the account has answered, the end of the connection no longer matters. Before that it
    // is only right in the phase of the planned crash, and then the run is done.
    if (isDone) return;
    if (phase != plan.crashes) return Fail("the server was lost in phase " + std::string(NameOf(phase)));
    Tell("is back from phase " + std::string(NameOf(phase)) + ", where the server was lost");
    isDone = true;
}

void Duellist::OnStateChange(ConnectionState& state, ConnectionState&) {
    const auto room = dynamic_cast<JoinMultiServerState*>(&state);
    if (!room) return;
    room->OnJoinedRoom = [this](const auto& answer) { Join(*answer); };
    room->OnReceiveNetPacket = [this](ByteView packet) { OnNetPacket(packet); };
    room->OnSummonTeamFighter = [this](const auto& answer) { cardsPlayed += answer.Summoned(); };
    Reach(eDuelPhase::Join);
}

void Duellist::Join(const fb::NetMultiJoinRoomResponse& answer) {
    for (const fb::PlayerData* player : *answer.GameData()->PlayerData()) {
        if (player->Id() == PlayerManager::PlayerId()) teamId = player->Team();
    }
    untilReady = LOADING_SECONDS;
    Reach(eDuelPhase::Versus);
}

void Duellist::StartBattle() {
    if (!connection.IsConnected()) return;   // an event has told it
    connection.battle = self;
    // A match starts from nothing: units of the last one must not be aimed at, and hasResults, set
    // at its end, has kept further packets out until now.
    units = {};
    hasResults = false;
    snapshots = cardsPlayed = 0;
    since = Clock::time;
    MessageBuilder message;
    connection.Send(message.Finish(fb::CreateClientReadyRequest(message)));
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
    if (phase != eDuelPhase::Match) Reach(eDuelPhase::Match);
    for (const auto& player : update.playerInfos) {
        if (player.playerId == PlayerManager::PlayerId()) Play(player);
    }
}

void Duellist::Remember(const MatchUpdate::Unit& unit) {
    Seen& seen = units[unit.unitId];
    // A createFrame replaces the whole entry, so an id that is used again starts alive with its
    // new team and type. Otherwise only the position and the death are taken over, and an attached
    // unit keeps its last position.
    if (unit.serializedState.createFrame) seen = {true, unit.teamId, unit.unitType, unit.position};
    if (unit.serializedState.positionChanged && !unit.isAttached) seen.position = unit.position;
    if (unit.isDead) seen.isAlive = false;
}

const Duellist::Seen* Duellist::Nearest() const {
    const auto hero = std::ranges::find_if(units, [&](const Seen& unit) {
        return unit.isAlive && unit.teamId == teamId && unit.type == UnitType::Ruvududo;
    });
    // Without a living hero or a living enemy the answer is null, and Play gives no orders. At
    // equal distance the first one in units stays.
    if (hero == units.end()) return nullptr;
    const Seen* nearest = nullptr;
    const auto distance = [&](const Seen& unit) { return glm::distance(unit.position, hero->position); };
    for (const Seen& unit : units) {
        if (unit.isAlive && unit.teamId != teamId && (!nearest || distance(unit) < distance(*nearest)))
            nearest = &unit;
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
    // 0 is won, 1 lost and 2 drawn, which is the index into outcomes and into the words below. A
    // winningTeam of -1 means a draw.
    const int outcome = end.winningTeam == -1 ? 2 : end.winningTeam == own.Team ? 0 : 1;
    if (end.gameMode == eGameMode::Regular) ++outcomes[size_t(outcome)];   // others do not count
    const std::string opponent =
        other.PlayerType == ePlayerType::Player ? "player " + std::to_string(other.PlayerId) : "the computer";
    std::printf("player %u %s %u:%u against %s after %.0f s, %+d trophies (by %s, %d cards, %d snapshots)\n",
                own.PlayerId, std::array{"won", "lost", "drew"}[size_t(outcome)], own.HeroKOs, other.HeroKOs,
                opponent.c_str(), Clock::time - since, own.TrophyDelta, metOn.c_str(), cardsPlayed,
                snapshots);
    std::fflush(stdout);
    // With 2 matches planned, the first leaves 1 and Tick searches again; the second leaves 0 and
    // the account is asked.
    if (--plan.matches > 0)
        isSearching = true;
    else
        CheckAccount();
}

void Duellist::Tell(const std::string& what) const {
    std::printf("player %u %s\n", PlayerManager::PlayerId(), what.c_str());
    std::fflush(stdout);
}

void Duellist::Fail(const std::string& why) {
    // Only the first reason is told, with the lines of the log below it; later ones may just
    // follow from it.
    if (std::exchange(failed, true)) return;
    std::fprintf(stderr, "player %u: %s\n", PlayerManager::PlayerId(), why.c_str());
    for (const std::string& line : DebugLog::lines) std::fprintf(stderr, "    %s\n", line.c_str());
}
