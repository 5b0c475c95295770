/*
 * Sends friend invites and turns the flags in server answers into text tokens for the player. The
 * RefusalOf functions list their flags in order of precedence and leave the choice to FirstOf. A
 * null token means that no listed reason holds. The message helpers wrap a token in a dialogue,
 * which can wait until the hub is free.
 */
#include "screens/social/FriendMessages.hpp"
#include "account/Ask.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "ui/popups/PopupDialogue.hpp"

// The first true condition wins, so the order of a list decides what the player reads when several
// flags are set. The tokens are literals, so the returned pointer outlives the list.
static const char* FirstOf(std::initializer_list<std::pair<bool, const char*>> reasons) {
    for (const auto& [holds, token] : reasons)
        if (holds) return token;
    return nullptr;
}

// The last entry catches a failure without a reason. With alreadyFriends set and success false the
// player reads the specific text; with success false alone, the general one. It has to stay last,
// or it would hide the others.
static const char* RefusalOf(const InviteFriendResponse& answer) {
    return FirstOf({{answer.invalidPlayerCode, "ui_invite_friend_invalid_code"},
                    {answer.playerDoesntExist, "ui_invite_friend_not_found"},
                    {answer.inviteListFull, "ui_invite_friend_your_friend_list_full"},
                    {answer.alreadyFriends, "ui_invite_friend_already_friends"},
                    {answer.hasPendingRequest, "ui_invite_friend_has_pending_invite"},
                    {answer.otherInviteListFull, "ui_invite_friend_requests_full"},
                    {answer.cantInviteSelf, "ui_invite_cant_invite_self"},
                    {!answer.success, "ui_social_no_answer"}});
}

// An answer from the server goes to then, also when it is a refusal; null means the invite was
// accepted, so the callback has to test for it. The other callback is handed on to SendRequest.
void SendInvite(const std::string& playerCode, std::function<void(const char* refusal)> then,
                std::function<void()> otherwise) {
    KivApiServer::SendRequest<InviteFriendResponse>(
        "friends/sendInvite", With<InviteFriendRequest>(playerCode),
        [then](InviteFriendResponse& answer) { then(RefusalOf(answer)); }, std::move(otherwise));
}

// Here no entry catches a general failure, so null says only that none of these six flags is set.
const char* RefusalOf(const HandleFriendLinkResponse& answer) {
    return FirstOf({{answer.invalidPlayerCode, "ui_invite_friend_invalid_code"},
                    {answer.playerDoesntExist, "ui_invite_friend_not_found"},
                    {answer.alreadyFriends, "ui_invite_friend_already_friends"},
                    {answer.friendListFull, "ui_friend_accept_friend_list_full"},
                    {answer.otherFriendListFull, "ui_friend_accept_other_friend_list_full"},
                    {answer.cantSelfFriend, "ui_friend_cant_self_friend"}});
}

// The final entry covers a challenge that was not created for some unnamed reason, so null also
// means that it was created.
const char* RefusalOf(const SendFriendChallengeResponse& answer) {
    return FirstOf({{answer.notFriends, "ui_friend_challenge_not_friends"},
                    {answer.notOnline, "ui_friend_challenge_not_online"},
                    {answer.serverNotValid, "ui_friend_challenge_server_not_valid"},
                    {answer.differentVersion, "ui_friend_challenge_different_version"},
                    {!answer.createdChallenge, "ui_friend_challenge_failed_to_create_challenge"}});
}

PopupDialogueContent ErrorMessage(const char* token) { return OkMessage("ui_common_error", token); }
PopupDialogueContent SuccessMessage(const char* token) { return OkMessage("ui_common_success", token); }

// The message is moved into the callback, which may run long after the caller has returned.
void TellWhenHubIsFree(PopupDialogueContent message) {
    WhenHubIsFree([message = std::move(message)] { App::QueuePopupDialogue(message); });
}
