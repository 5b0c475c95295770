#pragma once
#include "engine/core/Ptr.hpp"
#include "net/match/ServerVisitState.hpp"
#include <functional>

namespace KV::Morvane::fb {
struct NetMatchChallengeRequest;
struct NetMatchConnectionAccepted;
struct NetMultiJoinRoomResponse;
struct NetMultiRejoinRoomResponse;
struct SummonTeamFighterResponse;
}   // namespace KV::Morvane::fb

// The time on a game server: joins the reserved room and passes on what the server says during the match.
class JoinMultiServerState : public ServerVisitState {
public:
    explicit JoinMultiServerState(bool reconnect);   // into a match that goes on

    // The matchmaking screen gets the answer, and may keep it. By the time it starts the battle the server can be gone:
    // KVServerConnection::IsConnected tells.
    std::function<void(const Ptr<const fb::NetMultiJoinRoomResponse>&)> OnJoinedRoom;
    // Of the battle. Snapshots that come before it listens are lost.
    std::function<void(ByteView)> OnReceiveNetPacket;
    std::function<void()> OnRejoinedRoom;
    std::function<void(const fb::SummonTeamFighterResponse&)> OnSummonTeamFighter;

    void OnLeaveJoin();   // the player gives up

    void GiveUp() override { OnLeaveJoin(); }
    void OnFailedToConnect(const fb::NetMatchErrorResponse* message) override;
    void OnEnterState() override;
    void OnLeaveState() override;
    void OnNetPacket(ByteView packet) override;

private:
    void SendConnectionRequest() override;
    void SendRejoinMessage();
    void Disconnected() override;
    void OnHandleChallengeRequest(const fb::NetMatchChallengeRequest& message);
    void OnHandleNetMatchConnectionAccepted(const fb::NetMatchConnectionAccepted& message);
    void OnJoinRoomResponse(const fb::NetMultiJoinRoomResponse& message);
    void OnRejoinRoomResponse(const fb::NetMultiRejoinRoomResponse& message);
    void OnSummonTeamFighterResponse(const fb::SummonTeamFighterResponse& message);
    bool HasLeft() const;

    bool reconnecting;
};
