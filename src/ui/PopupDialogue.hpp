/*
 * Declares a message popup whose texts, buttons and ways to close come from one content record,
 * handed over through SetContent before the rest is used.
 */
#pragma once
#include "hub/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class Sprite;

struct PopupDialogueContent {
    std::string title, message;
    bool showButton = true;
    bool showCloseButton = true;       // a tap beside the window then counts as the button
    bool canCloseWithEscape = true;
    std::string buttonText;
    std::function<void()> buttonCallback;
    // If false, the dialogue stays open after a click, so buttonCallback can run several times.
    bool closeAfterClick = true;
};

// A message with one button.
class PopupDialogue : public UIBase {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    bool CanCloseWithEscape() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    void ButtonClicked();

    Ref<Sprite> Dim_Sprite;
    Ref<KivButton> Dim_KivButton, yesButton_KivButton, exitButtonBacking_KivButton;
    Ref<Label> titleLabel_Label, messageLabel_Label, yesButtonLabel_Label;
    Ref<Transform> Window_Transform;
    Ptr<PopupDialogueContent> _content;
    // Filled by TransInCR and shown again by TransOutCR; it stays None when there is no
    // ScreenOverlay.
    OverlayElementType _previousMask = OverlayElementType::None;
};
