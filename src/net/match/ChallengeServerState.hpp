#pragma once
#include "engine/core/Ptr.hpp"
#include "net/match/ConnectToMatchServerState.hpp"

struct FriendChallengeData;
namespace KV::Morvane::fb {
struct NetMatchChallengerDisconnected;
}

// Meets a friend on the matchmaking server that the challenge names. A challenge is played once at most.
class ChallengeServerState : public ConnectToMatchServerState {
public:
    explicit ChallengeServerState(Ptr<FriendChallengeData> challenge) : challenge(std::move(challenge)) {}

    bool isChallengerGone = false;   // the server has said so, and will end the visit

    void OnEnterState() override;
    void OnLeaveState() override;

private:
    ServerSettings ServerToVisit() const override;
    ByteView MatchRequest(MessageBuilder& message) const override;
    void OnChallengerDisconnected(const fb::NetMatchChallengerDisconnected& message);

    // Of this visit: before it has ended, the connection may hold the next one.
    const Ptr<FriendChallengeData> challenge;
};
