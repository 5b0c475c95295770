/*
 * Turns the usual matchmaking visit into a meeting of two friends: the address and the request
 * come from the challenge, the rest from the base class. It also answers the server's word that
 * the challenger has gone.
 */
#include "net/match/ChallengeServerState.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendRecords.hpp"
#include "core/DebugLog.hpp"
#include "net/match/KVServerConnection.hpp"
#include "net/match/MessageHandler.hpp"

void ChallengeServerState::OnEnterState() {
    DebugLog::Add("ChallengeServerState::OnEnterState");
    // Registered before the base class starts, since that may already give up when no server is
    // known.
    serverConnection->Messages().RegisterMessage(this, &ChallengeServerState::OnChallengerDisconnected);
    ConnectToMatchServerState::OnEnterState();
}

void ChallengeServerState::OnLeaveState() {
    ConnectToMatchServerState::OnLeaveState();
    serverConnection->Messages().UnRegisterMessage(fb::NetMessageType::NetMatchChallengerDisconnected);
    if (serverConnection->challengeData == challenge) serverConnection->EndChallenge();
}

ServerSettings ChallengeServerState::ServerToVisit() const {
    // Connection type 1 takes the IPv6 address; the port is the same for both.
    return {serverConnection->connectionType == 1 ? challenge->serverAddressIP6 : challenge->serverAddress,
            challenge->serverPort};
}

ByteView ChallengeServerState::MatchRequest(MessageBuilder& message) const {
    DebugLog::Add("ChallengeServerState::OnHandleNetMatchConnetionAccepted");
    const auto room = message.CreateString("");
    // Both friends send the same challenge id; the last value is true for the one who challenged.
    return message.Finish(fb::CreateNetMatchMatchMakingCriteria(
        message, room, challenge->id, challenge->challengerId == PlayerManager::PlayerId()));
}

void ChallengeServerState::OnChallengerDisconnected(const fb::NetMatchChallengerDisconnected&) {
    // Only noted and answered here: the connection stays up until it is ended elsewhere.
    isChallengerGone = true;
    MessageBuilder message;
    serverConnection->Send(message.Finish(fb::NetMessageType::NetMatchChallengerDisconnectedResponse));
}
