/*
 * Shows a message whose button, close button and dim tap all end in ButtonClicked. SetContent
 * stores the content and sets how the popup may be closed; Init writes the texts from it later, so
 * SetContent has to come first.
 */
#include "ui/popups/PopupDialogue.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupDialogueContent, void, title, message, showButton, showCloseButton, canCloseWithEscape,
          buttonText, closeAfterClick)
KV_RECORD(PopupDialogue, PopupWindow, yesButton_KivButton, titleLabel_Label, messageLabel_Label,
          yesButtonLabel_Label)

PopupDialogueContent OkMessage(const char* titleToken, const char* messageToken) {
    // Fields not named here keep their defaults, so the popup has both buttons and closes after a
    // click.
    return {.title = KivLoc::GetText(titleToken),
            .message = KivLoc::GetText(messageToken),
            .buttonText = KivLoc::GetText("ui_common_ok")};
}

void PopupDialogue::OnCreated() {
    yesButton_KivButton->clickCallback = [this] { ButtonClicked(); };
}

void PopupDialogue::SetContent(const UIContent& content) {
    _content = content.As<PopupDialogueContent>();
    SetActiveTo(yesButton_KivButton, _content->showButton);
    ShowCloseButton(_content->showCloseButton);
    // A message without a close button cannot be tapped away either.
    closeWithDim = _content->showCloseButton;
    closeWithEscape = _content->canCloseWithEscape;
    mustBeSeen = _content->mustBeSeen;
}

void PopupDialogue::Init() {
    UIBase::Init();
    titleLabel_Label->SetText(_content->title);
    messageLabel_Label->SetText(_content->message);
    yesButtonLabel_Label->SetText(_content->buttonText);
}

void PopupDialogue::ButtonClicked() {
    const auto content = _content;   // the callback may clear this popup away
    // The callback runs before Close, and with closeAfterClick off the popup stays open after it.
    SafeInvoke(content->buttonCallback);
    if (content->closeAfterClick) Close();
}
