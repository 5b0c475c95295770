#pragma once
#include "account/KivApiServer.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchUpdate.hpp"
#include <array>

class WebRequest;
struct GetServerListResponse;
struct PlayerClientData;
namespace KV::Morvane::fb {
struct NetMultiJoinRoomResponse;
}   // namespace KV::Morvane::fb

enum class eDuelPhase { None, Ping, Search, Join, Versus, Match };

struct DuelPlan {
    int matches = 1;                         // one after the other
    eDuelPhase leaves = eDuelPhase::None;    // gives up there, once, and searches again
    eDuelPhase crashes = eDuelPhase::None;   // there the server ends without a word
    bool isExperienced = false;              // on a server of its own: meets other players at once
    std::string friendFile;                  // holds the code of the friend whom this player meets
    bool challenges = false;                 // the friend; without it, waits to be challenged
};

// A player without a screen: logs in, searches, and plays by a simple rule, over the game's own connection.
class Duellist : public IMatchBattle, IKivApiServerCallbacks {
public:
    Duellist(const std::string& serverUrl, const DuelPlan& plan);
    ~Duellist();

    void Tick(float dt);
    bool IsDone() const { return isDone || failed; }
    bool HasFailed() const { return failed; }

    bool HasResults() const override { return hasResults; }
    void OnGamePlayLostConnection() override { ServerIsLost(); }

private:
    struct Seen {
        bool isAlive = false;
        int teamId = 0;
        UnitType type = UnitType::NotDefined;
        Vec3 position{0};
    };

    void LogIn(std::function<void(const Ptr<PlayerClientData>&)> loggedIn);
    void FindServers();
    void TakeServers(const GetServerListResponse& answer);
    void Search();
    void MeetFriend();
    void AskForChallenges();
    void SendChallenge();
    void CheckAccount();
    void Reach(eDuelPhase phase);
    void DoAsPlanned();
    void ServerIsLost();
    void TellServer(const std::string& words);   // a developer control

    void OnEvent(eServerConnectionEvent event, ConnectionState& from);
    void OnStateChange(ConnectionState& state, ConnectionState& old);
    void Join(const fb::NetMultiJoinRoomResponse& answer);
    void StartBattle();
    void OnNetPacket(ByteView packet);
    void Remember(const MatchUpdate::Unit& unit);
    void Play(const MatchUpdate::PlayerInfo& own);
    const Seen* Nearest() const;   // enemy
    void TellResults(const MatchUpdate::MatchEndData& end);
    void Tell(const std::string& what) const;
    void Fail(const std::string& why);

    void VersionMismatchCallback(const std::string&) override { Fail("the server is of another version"); }
    void ServerErrorCallback(const SpecialCaseServerResponse&) override {
        Fail("the server reports an error");
    }
    void InvalidSessionCallback() override { Fail("the session is over"); }
    void HighLoadCallback() override {}
    void InMaintenanceModeCallback() override { Fail("the server is in maintenance"); }
    void SetMaintenanceModeTime(int64_t) override {}
    void SetNewVersionTime(int64_t) override {}
    void Banned(const std::string&) override { Fail("the player is banned"); }

    DuelPlan plan;
    std::string serverUrl;
    KVServerConnection connection;
    // What the connection holds of the battle.
    std::shared_ptr<IMatchBattle> self{this, [](IMatchBattle*) {}};
    std::vector<ServerSettings> servers;
    std::array<int, 3> outcomes{};   // wins, losses and draws that the account should have
    eDuelPhase phase = eDuelPhase::None;
    bool isNewPhase = false, isSearching = false, isLeaving = false;
    uint32_t friendId = 0;
    std::string metOn;         // the matchmaking server
    float untilQuestion = 0;   // seconds, to the server, whether there is a challenge
    std::unique_ptr<WebRequest> told;
    bool hasResults = false, isDone = false, failed = false;

    // Of the match.
    MatchUpdate update;
    std::array<Seen, 256> units;
    int teamId = 0, snapshots = 0, cardsPlayed = 0;
    float untilReady = 0, untilMove = 0;   // seconds
    double since = 0;
};
