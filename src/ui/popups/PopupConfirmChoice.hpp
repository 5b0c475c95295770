#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;

struct YesNoContent {
    std::string title, message;
    std::string yes, no;   // empty: "Yes" and "No" in the player's language
    std::function<void()> yesCallback;
    std::function<void()> noCallback;   // also for the close button and a tap beside the window
    std::function<void()> onClosing;    // whatever closed it
    bool removeBackButtonMask = false, removeProfileMask = false;   // of what the overlay gets back
    bool showExitButton = true, tapDimToClose = true;
};

// A question with two answers.
class PopupConfirmChoice : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;

private:
    void OnCloseClicked() override;
    void RestoreOverlay() override;

    Ref<KivButton> yesButton_KivButton, noButton_KivButton;
    Ref<Label> titleLabel_Label, questionLabel_Label, yesButtonLabel_Label, noButtonLabel_Label;
    Ptr<YesNoContent> _content;
};
