#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;

struct PopupDialogueContent {
    std::string title, message;
    bool showButton = true;
    bool showCloseButton = true;   // a tap beside the window then counts as the button
    bool canCloseWithEscape = true;
    std::string buttonText;
    std::function<void()> buttonCallback;
    bool closeAfterClick = true;
    bool mustBeSeen = false;   // comes again when another screen clears it away
};

// The texts of these tokens, and a button that says OK.
PopupDialogueContent OkMessage(const char* titleToken, const char* messageToken);

// A message with one button.
class PopupDialogue : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Cleanup() override { _content = nullptr; }   // with what its callback holds
    void ButtonClicked();

private:
    void OnCloseClicked() override { ButtonClicked(); }

    Ref<KivButton> yesButton_KivButton;
    Ref<Label> titleLabel_Label, messageLabel_Label, yesButtonLabel_Label;
    Ptr<PopupDialogueContent> _content;
};
