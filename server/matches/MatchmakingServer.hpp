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

    // Only the two whom one names can meet by it, and only while it is here.
    std::vector<Ptr<FriendChallengeData>> challenges;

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
