#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;
class TextInput;

// Asks a player by their friend code to be a friend, or shares a link to the own code.
class PopupInviteFriend : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;
    void OpenSound() override;

private:
    void SendRequestClicked();
    void ShareClicked();
    void SetWaiting(bool waits) override;

    Ref<TextInput> CodeInput_TextInput;
    Ref<KivButton> InviteButton_KivButton, ShareButton_KivButton;
    Ref<Label> ErrorLabel_Label, SuccessLabel_Label, CodeLabel_Label;
};
