#pragma once
#include "net/match/ConnectionState.hpp"

struct PingServerResults;
namespace KV::Morvane::fb {
struct NetMatchPingResponse;
}

// Pings one matchmaking server after the other and chooses the fastest.
class PingServersState : public ConnectionState {
public:
    // The player gives up the search. The pings go on, and the next search has their result.
    void CancelPing();

    void GiveUp() override { CancelPing(); }
    void OnFailedToConnect(const fb::NetMatchErrorResponse* message) override;
    void ForceDisconnect() override;
    void OnEnterState() override;
    void OnLeaveState() override;
    void Tick(float dt) override;
    void HandleEvent(const TransportEvent& event) override;

private:
    PingServerResults& Current();
    void ConnectToCurrent();
    void SendPing();
    void OnHandlePingResponse(const fb::NetMatchPingResponse& message);
    void SwitchToNextPingServer();
    void FindBestServer();

    size_t currentPingServerIndex = 0;
};
