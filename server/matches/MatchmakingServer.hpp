#pragma once
#include "server/matches/GameServer.hpp"
#include "server/matches/MatchStaging.hpp"
#include <list>

struct Account;
struct FriendChallengeData;

// Finds opponents for the players who visit one of its ports, and reserves rooms for them.
class MatchmakingServer {
public:
    static constexpr int PORTS = 2;   // so that games have something to choose from

    // Its ports are the first free ones from the given one on: games know them still when the server is started anew.
    MatchmakingServer(AccountStore& accounts, GameServer& games, const ServerClock& clock,
                      GameServer::WriteLog writeLog, uint16_t firstPort);

    void Run();
    void SlowPings(int port, int ms) { pingDelayMs.at(size_t(port)) = ms; }   // as if it were far away
    void StageNext(const MatchStaging& staging) { next = staging; }
    const MatchPort& Port(int index) const { return ports[size_t(index)]; }
    bool IsInUse() const { return !visits.empty() || ports[0].IsInUse() || ports[1].IsInUse(); }

    // One stays while its friend may accept it, also when the challenger has given it up and waits by the next one.
    struct Challenge {
        Ptr<FriendChallengeData> data;
        int64_t expectedUntilMs;   // then at the latest its challenger is here
        bool isGivenUp = false;    // by the challenger

        uint32_t FriendOf(uint32_t playerId) const;   // the other of the two; 0 for everybody else
    };
    std::vector<Challenge> challenges;
    bool IsThere(const Challenge& challenge) const;   // its challenger waits for the friend, or is on the way

private:
    enum class eWish { None, Search, Computer, Practice, Friend };
    struct Visit {
        int port, peer;
        Ptr<Account> account;
        SessionKeys keys;
        eWish wish = eWish::None;
        bool isReserved = false;
        int64_t sinceMs = 0, toldMs = 0;   // of the wish, and of the last news
        MatchPlayer practiceDeck;
        uint32_t challengeId = 0;
    };

    struct Ping {
        int port, peer;
        bool isSameVersion;
        double timestamp;
        int64_t atMs;
    };

    void Answer(int port, const MatchPort::Event& event);
    void AnswerPings();
    void Accept(int port, int peer, const fb::NetMatchChallengeResponse& challenge);
    void Wish(Visit& visit, eWish wish);
    void Leave(int port, int peer);
    void Pair();
    uint32_t FriendOf(const Visit& visit) const;
    void TellOfMissingFriends();
    void TellWaiting();
    void Begin(Visit& visit, Visit* opponent);   // none: the computer
    void Send(const Visit& visit, MessageBuilder& message, auto table) {
        ports[size_t(visit.port)].Send(visit.peer, message.Finish(table));
    }
    Visit* Find(int port, int peer);

    AccountStore& accounts;
    GameServer& games;
    const ServerClock& clock;
    GameServer::WriteLog writeLog;
    std::array<MatchPort, PORTS> ports;
    std::array<int, PORTS> pingDelayMs{};
    std::optional<MatchStaging> next;
    std::vector<Ping> pings;   // to be answered
    std::list<Visit> visits;   // of players who have shown who they are, in the order of their coming
};
