#pragma once
#include "engine/core/Bytes.hpp"

class KVServerConnection;
struct TransportEvent;
namespace KV::Morvane::fb {
struct NetMatchErrorResponse;
}
namespace fb = KV::Morvane::fb;

// What the match connection is doing. Each entry into a state has an object of its own.
class ConnectionState {
public:
    KVServerConnection* serverConnection = nullptr;   // set before the state is entered

    virtual ~ConnectionState() = default;
    // Without a message when it was no server that said so.
    virtual void OnFailedToConnect(const fb::NetMatchErrorResponse* message) = 0;
    virtual void ForceDisconnect() = 0;
    virtual void GiveUp() {}   // the player wants no match any more
    virtual void OnEnterState() = 0;
    virtual void OnLeaveState() = 0;
    virtual void Tick(float dt) = 0;
    virtual void HandleEvent(const TransportEvent& event) = 0;
    virtual void OnNetPacket(ByteView) {}   // a snapshot
};

// Rests between two uses of the connection.
class NullServerState : public ConnectionState {
public:
    void OnFailedToConnect(const fb::NetMatchErrorResponse* message) override;
    void ForceDisconnect() override;
    void GiveUp() override;   // before the search has begun
    void OnEnterState() override;
    void OnLeaveState() override;
    void Tick(float dt) override;
    void HandleEvent(const TransportEvent& event) override;
};
