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
    struct Kind {
        float connectTimeout;   // seconds
        // For the debug log. The first may name the device's reachability now and at the last ping.
        const char *connectTimeoutLine, *disconnectTimeoutLine, *forcedLine;
    };
    explicit ServerVisitState(Kind kind) : kind(kind) {}
    virtual void SendConnectionRequest() = 0;   // the server is there
    virtual void Disconnected() = 0;            // it is gone

    eServerConnectionState connectionState = eServerConnectionState::Disconnected;

private:
    Kind kind;
    float connectTimer = 0;   // since the state was entered; never begins anew
    float disconnectTimer = 0;
};
