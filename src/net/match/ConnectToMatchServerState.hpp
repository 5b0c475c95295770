#pragma once
#include "net/match/ServerRecords.hpp"
#include "net/match/ServerVisitState.hpp"
#include <functional>

class MessageBuilder;
namespace KV::Morvane::fb {
struct NetMatchChallengeRequest;
struct NetMatchConnectionAccepted;
struct NetMatchJoinReservedRoomRequest;
struct NetMatchLeaveMatchMakingResponse;
struct NetMatchNumSearchingUpdate;
}   // namespace KV::Morvane::fb

// Searches for an opponent on the chosen matchmaking server, until that one has reserved a room on a game server.
class ConnectToMatchServerState : public ServerVisitState {
public:
    ConnectToMatchServerState();

    std::function<void(const fb::NetMatchNumSearchingUpdate&)> OnNumSearchingUpdated;

    void SendLeaveMatchMaking();   // the player gives up the search
    void StartAiMatch();           // the player would rather have a computer opponent now

    void GiveUp() override { SendLeaveMatchMaking(); }
    void OnFailedToConnect(const fb::NetMatchErrorResponse* message) override;
    void OnEnterState() override;
    void OnLeaveState() override;
    void Tick(float dt) override;
    void HandleEvent(const TransportEvent& event) override;

protected:
    virtual ServerSettings ServerToVisit() const;
    virtual ByteView MatchRequest(MessageBuilder& message) const;   // what is searched for

private:
    void SendConnectionRequest() override;
    void Disconnected() override;
    void OnHandleChallengeRequest(const fb::NetMatchChallengeRequest& message);
    void OnHandleNetMatchConnectionAccepted(const fb::NetMatchConnectionAccepted& message);
    void OnHandleJoinReservedRoomRequest(const fb::NetMatchJoinReservedRoomRequest& message);
    void OnLeaveMatchMakingResponse(const fb::NetMatchLeaveMatchMakingResponse& message);
    void OnNumSearchingUpdate(const fb::NetMatchNumSearchingUpdate& message);
    void LeaveNow();

    bool leftMatchMaking = false;
    float leaveMatchMakingTimer = 0;    // seconds since then
    bool requestedDisconnect = false;   // the server was asked
    float requestToDisconnectTimer = 0;
};
