#pragma once
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class Sprite;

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
class PopupConfirmChoice : public UIBase {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    std::function<void()> CloseAnd(std::function<void()> action);

    Ref<Sprite> Dim_Sprite;
    Ref<KivButton> Dim_KivButton, yesButton_KivButton, noButton_KivButton, exitButtonBacking_KivButton;
    Ref<Label> titleLabel_Label, questionLabel_Label, yesButtonLabel_Label, noButtonLabel_Label;
    Ptr<YesNoContent> _content;
    OverlayElementType prevMask = OverlayElementType::None;
};
