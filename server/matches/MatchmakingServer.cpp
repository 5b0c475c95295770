/*
 * Lets players in on its ports, keeps the wish of each as a Visit, and turns wishes into rooms
 * reserved on the game server. Accept creates a visit once the login and its keys are found, Wish
 * records what the player wants, and Begin marks the visit as reserved and sends the invitation. A
 * visit ends when its peer leaves or when the same player makes a wish on a newer one. Each call
 * of Run takes in the waiting messages first and acts on the wishes afterwards, so all of this
 * works on the one list of visits without any locking.
 */
#include "server/matches/MatchmakingServer.hpp"
#include "account/records/PlayerClientData.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Random.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"

// Games leave without a word after a ping, and their places stay taken for a while.
constexpr int MOST_PEERS = 512;
constexpr int64_t STAND_IN_AFTER_MS = 2000;   // for the friend, in a staged match
constexpr int COMPUTER_AFTER_MS = 3000;
constexpr int NEWS_MS = 1000;
constexpr float FRIEND_SECONDS = 10;   // until a game hears that a friend waits
constexpr const char* SERVER_NAMES[MatchmakingServer::PORTS] = {"Emberside", "Lakeside"};

MatchmakingServer::MatchmakingServer(AccountStore& accounts, GameServer& games, const ServerClock& clock,
                                     GameServer::WriteLog writeLog, uint16_t firstPort)
    : accounts(accounts), games(games), clock(clock),
      writeLog(std::move(writeLog)), ports{MatchPort(MOST_PEERS, clock, firstPort),
                                           MatchPort(MOST_PEERS, clock, firstPort)} {}

void MatchmakingServer::Run() {
    for (int port = 0; port < PORTS; ++port) {
        while (const auto event = ports[size_t(port)].Next()) {
            // An event without a message means that the peer has gone.
            if (!event->message) {
                Leave(port, event->peer);
                continue;
            }
            try {
                Answer(port, *event);
            } catch (const std::exception& error) {   // the player's account cannot be read
                // Errors are caught for each event, so one player's trouble costs only that player
                // the connection and the loop goes on with the others.
                writeLog(std::string("nobody is let in: ") + error.what());
                ports[size_t(port)].Disconnect(event->peer);
            }
        }
    }
    // The order counts. Peers that left are gone before anybody is paired, friends who have just
    // been paired are reserved and not told that the other is missing, and those who are let go
    // get no more news of waiting. Flushing comes last, after all messages have been handed over.
    AnswerPings();
    Pair();
    TellOfMissingFriends();
    TellWaiting();
    for (MatchPort& port : ports) port.Flush();
}

// The visits are in a list, so the pointer stays good until this very visit is removed, even if
// others come or go.
MatchmakingServer::Visit* MatchmakingServer::Find(int port, int peer) {
    const auto found = std::find_if(visits.begin(), visits.end(), [&](const Visit& visit) {
        return visit.port == port && visit.peer == peer;
    });
    return found == visits.end() ? nullptr : &*found;
}

void MatchmakingServer::Answer(int port, const MatchPort::Event& event) {
    const fb::NetMessageTable& message = *event.message;
    using enum fb::NetMessageType;
    if (const auto* ping = message.Data_as_NetMatchPingRequest()) {
        const bool isSameVersion = ping->Version() && ping->Version()->string_view() == MatchPacket::VERSION;
        // A ping needs no visit. It is only noted here, with the time its answer is due; the delay
        // is 0 unless SlowPings has set one.
        pings.push_back(
            {port, event.peer, isSameVersion, ping->Timestamp(), clock.Ms() + pingDelayMs[size_t(port)]});
        return;
    }
    if (const auto* challenge = message.Data_as_NetMatchChallengeResponse())
        return Accept(port, event.peer, *challenge);
    // Everything from here on is for players who have been let in; messages from other peers are
    // ignored.
    Visit* visit = Find(port, event.peer);
    if (!visit) return;
    if (const auto* criteria = message.Data_as_NetMatchMatchMakingCriteria()) {
        // An id of 0 means a search for anybody. Pair later finds the friend by this id.
        visit->challengeId = criteria->ChallengeId();
        Wish(*visit, visit->challengeId == 0 ? eWish::Search : eWish::Friend);
    } else if (const auto* practice = message.Data_as_NetMatchPracticeRequest()) {
        // The cards are those of the account: what the game sends could be stronger.
        visit->practiceDeck = MatchPlayer::ToPractise(visit->account->player, practice->DeckIndex());
        Wish(*visit, eWish::Practice);
    } else if (message.Data_type() == NetMatchStartAiMatchRequest && visit->wish == eWish::Search) {
        // Only a running search can be turned over to the computer. If it is not reserved yet,
        // Pair begins the match in the same Run.
        visit->wish = eWish::Computer;
    } else if (message.Data_type() == NetMatchLeaveMatchMakingRequest) {
        // With a room reserved it is too late to back out: the wish stays, and the answer carries
        // false.
        if (!visit->isReserved) visit->wish = eWish::None;
        MessageBuilder left;
        Send(*visit, left, fb::CreateNetMatchLeaveMatchMakingResponse(left, !visit->isReserved));
    } else if (message.Data_type() == NetMatchChallengerDisconnectedResponse) {
        ports[size_t(port)].Disconnect(event.peer);
    }
}

void MatchmakingServer::AnswerPings() {
    // The condition does the sending as well: a ping that is not due stays in the list, one that
    // is due is answered and removed in the same pass.
    std::erase_if(pings, [this](const Ping& ping) {
        if (ping.atMs > clock.Ms()) return false;
        MessageBuilder message;
        const auto answer = fb::CreateNetMatchPingResponse(message, ping.isSameVersion, ping.timestamp);
        ports[size_t(ping.port)].Send(ping.peer, message.Finish(answer));
        return true;
    });
}

static std::optional<PacketKey> KeyOf(const std::string& encoded) {
    const Bytes bytes = Cipher::FromBase64(encoded);
    PacketKey key;
    // Text that decodes to any other length, such as none at all, yields no key, and Accept then
    // turns the player away.
    if (bytes.size() != key.size()) return {};
    std::copy(bytes.begin(), bytes.end(), key.begin());
    return key;
}

void MatchmakingServer::Accept(int port, int peer, const fb::NetMatchChallengeResponse& challenge) {
    // A repeated answer from a peer that is already in must not give it a second visit.
    if (Find(port, peer)) return;
    // An answer that names another server was meant for that one.
    if (challenge.Port() != 0 && challenge.Port() != ports[size_t(port)].Port())
        return ports[size_t(port)].Disconnect(peer);
    const auto* token = challenge.AuthToken();
    const Ptr<Account> account =
        token ? accounts.FindLoggedIn(challenge.PlayerId(), token->string_view()) : nullptr;
    // A missing token and a failed login need no check of their own: without an account both keys
    // stay empty, which leads to the disconnect below.
    const auto clientWrite = account ? KeyOf(account->player.clientWriteKeyEncoded) : std::nullopt;
    const auto serverWrite = account ? KeyOf(account->player.serverWriteKeyEncoded) : std::nullopt;
    // The game uses its session's keys already and could not read why.
    if (!clientWrite || !serverWrite) return ports[size_t(port)].Disconnect(peer);
    Visit& visit = visits.emplace_back(Visit{.port = port,
                                             .peer = peer,
                                             .account = account,
                                             .keys = {*clientWrite, *serverWrite},
                                             .practiceDeck = {}});
    // The keys have to be in use before the acceptance is sent, as the game already reads with
    // them.
    ports[size_t(port)].UseKeys(peer, visit.keys);
    MessageBuilder message;
    Send(visit, message, fb::CreateNetMatchConnectionAcceptedDirect(message, SERVER_NAMES[port]));
}

void MatchmakingServer::Wish(Visit& visit, eWish wish) {
    // A reserved visit already has its match, so its wish can no longer change.
    if (visit.isReserved) return;
    visit.wish = wish;
    // The wait starts anew with each wish; Pair measures from here when the computer steps in.
    visit.sinceMs = clock.Ms();
    // Only now it is sure that this is the player, and not somebody who repeats their packets: an older visit ends.
    visits.remove_if([&](const Visit& other) {
        // The visit is told from the player's others by its address, as all have the same player
        // id. Removing those from the list leaves the reference to this one valid.
        if (&other == &visit || other.account->player.id != visit.account->player.id) return false;
        ports[size_t(other.port)].Disconnect(other.peer);
        return true;
    });
}

void MatchmakingServer::Leave(int port, int peer) {
    // Pings are kept apart from visits and may come from peers that have none, so both lists are
    // searched.
    std::erase_if(pings, [&](const Ping& ping) { return ping.port == port && ping.peer == peer; });
    visits.remove_if([&](const Visit& visit) { return visit.port == port && visit.peer == peer; });
}

// Beginners practise on the computer before they meet other players.
static bool IsBeginner(const PlayerClientData& player) {
    const auto& rules = DefManager::globalGameDefs;
    // Without definitions nobody counts as a beginner. If the rule says 3, a player with 2 wins is
    // one and a player with 3 is not.
    return rules && player.wins < rules->aiWinsBeforeRealPlayers;
}

void MatchmakingServer::Pair() {
    // Visits stand in the order of their coming, so whoever came first is served first and meets
    // the earliest one that fits. Begin marks both as reserved, and the rest of the loop passes
    // over them.
    for (Visit& visit : visits) {
        if (visit.isReserved || visit.wish == eWish::None) continue;
        if (visit.wish == eWish::Computer || visit.wish == eWish::Practice) {
            Begin(visit, nullptr);
            continue;
        }
        // A game that has died in its search hears no news any more.
        const auto mayMeet = [this](const Visit& searching) {
            return ports[size_t(searching.port)].HasGotAll(searching.peer) &&
                   (searching.wish == eWish::Friend || !IsBeginner(searching.account->player));
        };
        const auto fits = [&](const Visit& other) {
            // Both sides must be ready to meet, so a beginner neither finds an opponent in a
            // search nor is found by one; friends may meet at any number of wins. Friends also
            // have to name each other, each through the challenge of their own visit.
            return &other != &visit && !other.isReserved && other.wish == visit.wish && mayMeet(visit) &&
                   mayMeet(other) &&
                   (visit.wish == eWish::Search || (FriendOf(visit) == other.account->player.id &&
                                                    FriendOf(other) == visit.account->player.id));
        };
        const auto opponent = std::find_if(visits.begin(), visits.end(), fits);
        // Without an opponent, a search goes to the computer after 3000 ms, or at once if a match
        // is staged. Who waits for a friend gets the computer only in a staged match, after 2000
        // ms, and otherwise waits on.
        if (opponent != visits.end())
            Begin(visit, &*opponent);
        else if (visit.wish == eWish::Search && (next || clock.Ms() - visit.sinceMs >= COMPUTER_AFTER_MS))
            Begin(visit, nullptr);
        else if (next && clock.Ms() - visit.sinceMs >= STAND_IN_AFTER_MS)
            Begin(visit, nullptr);
    }
}

uint32_t MatchmakingServer::Challenge::FriendOf(uint32_t playerId) const {
    return playerId == data->challengerId   ? data->challengeeId
           : playerId == data->challengeeId ? data->challengerId
                                            : 0;
}

bool MatchmakingServer::IsThere(const Challenge& challenge) const {
    const auto waits = [&](const Visit& visit) {
        return visit.wish == eWish::Friend && !visit.isReserved && visit.challengeId == challenge.data->id &&
               visit.account->player.id == challenge.data->challengerId;
    };
    // Until expectedUntilMs the challenger counts as there even without a visit. After that it
    // takes a visit that waits, unreserved, with this very challenge.
    return !challenge.isGivenUp &&
           (clock.Ms() < challenge.expectedUntilMs || std::ranges::any_of(visits, waits));
}

// 0 when that friend has gone or backed out, or the challenge was never theirs.
uint32_t MatchmakingServer::FriendOf(const Visit& visit) const {
    for (const Challenge& challenge : challenges)
        if (challenge.data->id == visit.challengeId) return challenge.FriendOf(visit.account->player.id);
    return 0;
}

// Who has heard it is let go.
void MatchmakingServer::TellOfMissingFriends() {
    for (Visit& visit : visits) {
        if (visit.isReserved || visit.wish != eWish::Friend) continue;
        const uint32_t player = visit.account->player.id, other = FriendOf(visit);
        // It need not be the challenge the visit has named: any between the same two will do, as
        // long as its challenger is there. Challengers who wait by their own challenge thus keep
        // it alive themselves.
        if (other != 0 && std::ranges::any_of(challenges, [&](const Challenge& challenge) {
                return challenge.FriendOf(player) == other && IsThere(challenge);
            }))
            continue;
        // Without a wish the visit is passed over from now on, so this is told only once.
        visit.wish = eWish::None;
        MessageBuilder message;
        Send(visit, message, fb::CreateNetMatchChallengerDisconnected(message));
    }
}

void MatchmakingServer::TellWaiting() {
    const auto isSearching = [](const Visit& visit) {
        return visit.wish != eWish::None && !visit.isReserved;
    };
    // Counts the wishes of both ports and of every kind, including that of the player who is told.
    const int searching = int(std::count_if(visits.begin(), visits.end(), isSearching));
    for (Visit& visit : visits) {
        if (!isSearching(visit) || clock.Ms() - visit.toldMs < NEWS_MS) continue;
        visit.toldMs = clock.Ms();
        // The time is sent in seconds: 10 for a friend, and 3000 / 1000 = 3 for a search, after
        // which the computer steps in.
        const float usual = visit.wish == eWish::Friend ? FRIEND_SECONDS : float(COMPUTER_AFTER_MS) / 1000;
        MessageBuilder message;
        Send(visit, message, fb::CreateNetMatchNumSearchingUpdate(message, searching, usual));
    }
}

void MatchmakingServer::Begin(Visit& visit, Visit* opponent) {
    // Marked before anything else, so that Pair, which is still going through the same list, takes
    // neither of them again.
    visit.isReserved = true;
    if (opponent) opponent->isReserved = true;
    try {
        if (!DefManager::initialized) throw std::runtime_error("there are no definitions");
        const uint32_t seed = Random::shared.Next();
        const MatchPlayer player =
            visit.wish == eWish::Practice ? visit.practiceDeck : MatchPlayer::From(visit.account->player);
        const MatchPlayer other = opponent ? MatchPlayer::From(opponent->account->player)
                                           : MatchPlayer::Computer(player, {clock.UnixMs()}, Random::shared);
        MatchSetup setup = MatchSetup::Between(player, other, seed);
        if (visit.wish == eWish::Practice) {
            setup.mode = eGameMode::TestDeck;
            setup.arenaId = ArenaDef::TRAINING_ARENA_ID;
        } else if (visit.wish == eWish::Friend) {
            setup.mode = eGameMode::DirectChallenge;
            setup.EqualiseLevels();
        }
        // ApplyTo swaps the players for team 1, so keys and handoff ids have to follow: the visit
        // then uses index 1 and its opponent index 0. This must be read before the staging is
        // taken out below.
        const size_t team = next && next->team == 1;
        // The exchange empties next, so a staging serves one match only. It is applied after the
        // rules of the mode and can therefore replace the arena and the levels they have set.
        if (next) std::exchange(next, std::nullopt)->ApplyTo(setup);
        std::array<SessionKeys, 2> keys;
        keys[team] = visit.keys;
        if (opponent) keys[1 - team] = opponent->keys;
        const Reservation room = games.Reserve(setup, keys);
        const auto send = [&](const Visit& invited, uint64_t handoffId) {
            MessageBuilder message;
            const auto address = message.CreateString(MatchPort::ADDRESS);
            Send(invited, message,
                 fb::CreateNetMatchJoinReservedRoomRequest(message, room.matchingId, room.roomId, handoffId,
                                                           address, 0, games.Port().Port()));
        };
        send(visit, room.handoffIds[team]);
        if (opponent) send(*opponent, room.handoffIds[1 - team]);
    } catch (const std::exception& error) {
        writeLog(std::string("no match: ") + error.what());
        // Both players are told of the failure; against the computer there is no opponent, and the
        // null is skipped.
        for (Visit* disappointed : {&visit, opponent}) {
            if (!disappointed) continue;
            MessageBuilder message;
            Send(*disappointed, message, fb::CreateNetMatchErrorResponse(message, 0, fb::NMatchError::Join));
        }
    }
}
