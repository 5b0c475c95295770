#pragma once
#include "ui/popups/PopupWindow.hpp"

class KivButton;
class Label;

struct PopupDialogueContent {
    std::string title, message;
    bool showButton = true;
    bool showCloseButton = true;   // a tap beside the window then counts as the button
    bool canCloseWithEscape = true;
    std::string buttonText;
    std::function<void()> buttonCallback;
    bool closeAfterClick = true;
};

// A message with one button.
class PopupDialogue : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    bool CanCloseWithEscape() override;

private:
    void ButtonClicked();

    Ref<KivButton> Dim_KivButton, yesButton_KivButton, exitButtonBacking_KivButton;
    Ref<Label> titleLabel_Label, messageLabel_Label, yesButtonLabel_Label;
    Ptr<PopupDialogueContent> _content;
};
