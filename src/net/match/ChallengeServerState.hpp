#pragma once
#include "net/match/ConnectToMatchServerState.hpp"

namespace KV::Morvane::fb {
struct NetMatchChallengerDisconnected;
}

// Meets a friend on the matchmaking server that the challenge names. A challenge is played once at most.
class ChallengeServerState : public ConnectToMatchServerState {
public:
    bool isChallengerGone = false;   // the server has said so, and will end the visit

    void OnEnterState() override;
    void OnLeaveState() override;

private:
    ServerSettings ServerToVisit() const override;
    ByteView MatchRequest(MessageBuilder& message) const override;
    void OnChallengerDisconnected(const fb::NetMatchChallengerDisconnected& message);
};
