#pragma once
#include <functional>
#include <string>

struct HandleFriendLinkResponse;
struct PopupDialogueContent;
struct SendFriendChallengeResponse;

// Asks that player to be a friend.
void SendInvite(const std::string& playerCode, std::function<void(const char* refusal)> then,
                std::function<void()> otherwise);

// The token of the first reason for which the server refused; none when it names no reason.
const char* RefusalOf(const HandleFriendLinkResponse& answer);
const char* RefusalOf(const SendFriendChallengeResponse& answer);

PopupDialogueContent ErrorMessage(const char* token);
PopupDialogueContent SuccessMessage(const char* token);

void TellWhenHubIsFree(PopupDialogueContent message);   // of answers
