#pragma once

struct HandleFriendLinkResponse;
struct InviteFriendResponse;
struct PopupDialogueContent;
struct SendFriendChallengeResponse;

// The token of the first reason for which the server refused; none when it names no reason.
const char* RefusalOf(const InviteFriendResponse& answer);
const char* RefusalOf(const HandleFriendLinkResponse& answer);
const char* RefusalOf(const SendFriendChallengeResponse& answer);

PopupDialogueContent ErrorMessage(const char* token);
PopupDialogueContent SuccessMessage(const char* token);

void TellWhenHubIsFree(PopupDialogueContent message);   // of answers
