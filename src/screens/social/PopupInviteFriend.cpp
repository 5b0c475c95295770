/*
 * Sends a friend request for a typed code, or shares a link that carries the player's own code. A
 * tap on the invite button and a submit in the field run the same handler. The outcome shows as an
 * error or a success label, and the popup stays open for another code.
 */
#include "screens/social/PopupInviteFriend.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "app/DeepLink.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/TextInput.hpp"
#include "hub/App.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/FriendMessages.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupInviteFriend, PopupWindow, CodeInput_TextInput, InviteButton_KivButton, ShareButton_KivButton,
          ErrorLabel_Label, SuccessLabel_Label, CodeLabel_Label)

static char32_t OnValidateInput(const std::string&, int, char32_t added) {
    // The range check comes first because std::isalnum is undefined for values beyond an unsigned
    // char. An "é" (233) is dropped, a "7" or "-" passes.
    return added < 128 && (std::isalnum(int(added)) || added == '-') ? added : 0;
}

void PopupInviteFriend::OnCreated() {
    InviteButton_KivButton->clickCallback = CodeInput_TextInput->onSubmit = [this] { SendRequestClicked(); };
    ShareButton_KivButton->clickCallback = [this] { ShareClicked(); };
    CodeInput_TextInput->onValidate = &OnValidateInput;
}

void PopupInviteFriend::Init() {
    PopupWindow::Init();
    CodeInput_TextInput->placeholder = KivLoc::GetText("ui_friend_code");
    CodeInput_TextInput->SetText("");
    CodeLabel_Label->SetText(PlayerManager::PlayerCode());
    // Also clears the messages that an earlier opening may have left.
    SetWaiting(false);
}

void PopupInviteFriend::OpenSound() { KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical); }

void PopupInviteFriend::SetWaiting(bool waits) {
    PopupWindow::SetWaiting(waits);
    CodeInput_TextInput->Select(!waits);
    // Both outcomes go with each change of the waiting state, so a new request does not start
    // under the old result.
    ErrorLabel_Label->SetText("");
    SetActiveTo(SuccessLabel_Label, false);
}

void PopupInviteFriend::SendRequestClicked() {
    const std::string code(Trimmed(CodeInput_TextInput->Text()));
    if (code.empty()) return;
    AskOnce(
        std::bind_front(SendInvite, code),
        [this](const char* refusal) {
            // A null refusal means success; otherwise it is the token of the text to show. The
            // code stays in the field after a refusal, so that it can be corrected, and is cleared
            // only on success.
            if (refusal) return ErrorLabel_Label->SetText(KivLoc::GetText(refusal));
            SetActiveTo(SuccessLabel_Label, true);
            CodeInput_TextInput->SetText("");
        },
        [this] { ErrorLabel_Label->SetText(KivLoc::GetText("ui_social_no_answer")); });
}

void PopupInviteFriend::ShareClicked() {
    // While a request is running, the share button does nothing.
    if (inServerRequest) return;
    const std::string link = App::GetDeepLinkUrl("friends.php", eDeepLinkType::Friend,
                                                 "friendCode=" + PlayerManager::PlayerCode(), "");
    KivPlatform::Share(TextWith("ui_friend_invite_direct_link", "{LINK}", link));
}
