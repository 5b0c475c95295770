#pragma once
#include "server/matches/MatchPort.hpp"
#include "server/matches/MatchSetup.hpp"
#include <bitset>
#include <functional>
#include <unordered_map>

class AccountStore;
class MatchUpdate;
struct MatchChange;

// Where a player finds the room that was reserved for a match.
struct Reservation {
    uint64_t matchingId = 0, roomId = 0;
    std::array<uint64_t, 2> handoffIds{};   // by team
};

// Runs the matches. Players come with the number that the matchmaking server gave them.
class GameServer {
public:
    using WriteLog = std::function<void(std::string_view line)>;

    GameServer(AccountStore& accounts, const ServerClock& clock, WriteLog writeLog);
    ~GameServer();

    // Throws std::runtime_error when the definitions lack something that the players bring.
    Reservation Reserve(const MatchSetup& setup, const std::array<SessionKeys, 2>& keys);

    void Run();                                // what has arrived, and every step that is due
    std::optional<int> MsToNextStep() const;   // none without a match
    void Change(const MatchChange& change);    // in every match that runs
    const MatchPort& Port() const { return port; }
    bool IsPlaying(uint32_t playerId) const;
    bool HasUndecided(uint32_t playerId) const;   // a match, which may go on without that player
    const MatchPlayer* LastComputerOpponentOf(uint32_t playerId) const;   // since this server was started

private:
    struct Seat {
        uint64_t handoffId = 0;
        SessionKeys keys;
        int peer = -1;   // none: not there
        bool hasJoined = false;
        bool isWatching = false;   // snapshots make sense
        int snapshots = 0;
        eGameState toldPhase = eGameState::NotInitialized;
        std::bitset<256> toldUnits, toldProps;   // by id: were in the last snapshot

        bool Learns(const MatchUpdate& update);   // of a new phase, unit or prop
    };
    struct Room;

    void Answer(const MatchPort::Event& event);
    void Join(int peer, const fb::NetMultiJoinRoomRequest& request);
    void Rejoin(int peer, const fb::NetMultiRejoinRoomRequest& request);
    void Take(Room& room, int team, const fb::GameInput& input);
    void Leave(int peer);
    void Step(Room& room);
    void SaveOutcomes(Room& room);
    void Report(Room& room);
    void SendSnapshots(Room& room);
    std::pair<Room*, int> FindSeat(uint64_t handoffId);   // and the team
    std::pair<Room*, int> FindSeatOf(int peer);

    AccountStore& accounts;
    const ServerClock& clock;
    WriteLog writeLog;
    MatchPort port;
    std::vector<std::unique_ptr<Room>> rooms;
    uint64_t lastRoomId = 0;
    std::unordered_map<uint32_t, MatchPlayer> computerOpponents;   // by player
    Bytes packet;
};
