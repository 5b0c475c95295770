#pragma once
#include "account/KivApiServer.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MatchUpdate.hpp"
#include <array>

struct GetServerListResponse;
struct PlayerClientData;
namespace KV::Morvane::fb {
struct GameInput;
struct NetMultiJoinRoomResponse;
struct SummonTeamFighterResponse;
}

// A player without a screen: logs in, searches, and plays by a simple rule, over the game's own connection.
class Duellist : public IMatchBattle, IKivApiServerCallbacks {
public:
    Duellist(const std::string& serverUrl, int matches);

    void Tick(float dt);
    bool IsDone() const { return isChecked || failed; }
    bool HasFailed() const { return failed; }

    bool HasResults() const override { return hasResults; }
    void OnGamePlayLostConnection() override { Fail("the server was lost during the match"); }

private:
    struct Seen {
        bool isAlive = false;
        int teamId = 0;
        UnitType type = UnitType::NotDefined;
        Vec3 position{0};
    };

    void LogIn(std::function<void(const Ptr<PlayerClientData>&)> loggedIn);
    void FindServers();
    void CheckAccount();
    void TakeServers(const GetServerListResponse& answer);
    void OnEvent(eServerConnectionEvent event, ConnectionState& from);
    void OnStateChange(ConnectionState& state, ConnectionState& old);
    void Join(const fb::NetMultiJoinRoomResponse& answer);
    void OnNetPacket(ByteView packet);
    void Remember(const MatchUpdate::Unit& unit);
    void Play(const MatchUpdate::PlayerInfo& own);
    const Seen* Nearest() const;   // enemy
    void SendInput(const fb::GameInput& input);
    void TellResults(const MatchUpdate::MatchEndData& end);
    void Fail(const std::string& why);

    void VersionMismatchCallback(const std::string&) override { Fail("the server is of another version"); }
    void ServerErrorCallback(const SpecialCaseServerResponse&) override { Fail("the server reports an error"); }
    void InvalidSessionCallback() override { Fail("the session is over"); }
    void HighLoadCallback() override {}
    void InMaintenanceModeCallback() override { Fail("the server is in maintenance"); }
    void SetMaintenanceModeTime(int) override {}
    void SetNewVersionTime(int) override {}
    void Banned(const std::string&) override { Fail("the player is banned"); }

    KVServerConnection connection;
    std::shared_ptr<IMatchBattle> self{this, [](IMatchBattle*) {}};   // what the connection holds of the battle
    std::vector<ServerSettings> servers;
    int matchesLeft;
    std::array<int, 3> outcomes{};   // wins, losses and draws that the account should have
    bool isSearching = false, hasResults = false, isChecked = false, failed = false;

    // Of the match.
    MatchUpdate update;
    std::array<Seen, 256> units;
    int teamId = 0, snapshots = 0, cardsPlayed = 0;
    float untilReady = 0, untilMove = 0;   // seconds
    double since = 0;
};
