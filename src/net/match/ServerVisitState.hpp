#pragma once
#include "net/match/ConnectionState.hpp"

enum class eServerConnectionState {
    Unknown = -1,
    Disconnected,
    Connecting,
    ConnectionRequest,
    ChallengeResponse,
    Connected,
    Disconnecting
};

// A visit to a matchmaking or game server, which has to accept the game in time.
class ServerVisitState : public ConnectionState {
public:
    eServerConnectionState VisitState() const { return connectionState; }

    void Tick(float dt) override;
    void HandleEvent(const TransportEvent& event) override;
    void ForceDisconnect() override;

protected:
    ServerVisitState(const char* name, float connectTimeout) : name(name), connectTimeout(connectTimeout) {}
    virtual void SendConnectionRequest() = 0;   // the server is there
    virtual void Disconnected() = 0;            // it is gone

    eServerConnectionState connectionState = eServerConnectionState::Disconnected;

private:
    const char* name;
    float connectTimeout;         // seconds
    float connectTimer = 0;       // since the state was entered; never begins anew
    float disconnectTimer = 0;
};
