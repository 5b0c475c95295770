#include "ui/popups/PopupDialogue.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupDialogueContent, void, title, message, showButton, showCloseButton, canCloseWithEscape,
          buttonText, closeAfterClick)
KV_RECORD(PopupDialogue, PopupWindow, Dim_KivButton, yesButton_KivButton, exitButtonBacking_KivButton,
          titleLabel_Label, messageLabel_Label, yesButtonLabel_Label)

void PopupDialogue::OnCreated() {
    BindChildren(*object, *this);
    yesButton_KivButton->clickCallback = [this] { ButtonClicked(); };
    exitButtonBacking_KivButton->clickCallback = [this] { ButtonClicked(); };
    GAME::UseCloseSound(exitButtonBacking_KivButton);
}

void PopupDialogue::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    _content = content.As<PopupDialogueContent>();
    SetActiveTo(yesButton_KivButton, _content->showButton);
    SetActiveTo(exitButtonBacking_KivButton, _content->showCloseButton);
    Dim_KivButton->clickCallback = nullptr;
    if (_content->showCloseButton) Dim_KivButton->clickCallback = [this] { ButtonClicked(); };
}

void PopupDialogue::Init() {
    UIBase::Init();
    titleLabel_Label->SetText(_content->title);
    messageLabel_Label->SetText(_content->message);
    yesButtonLabel_Label->SetText(_content->buttonText);
}

bool PopupDialogue::CanCloseWithEscape() {
    return (!_content || _content->canCloseWithEscape) && UIBase::CanCloseWithEscape();
}

void PopupDialogue::ButtonClicked() {
    SafeInvoke(_content->buttonCallback);
    if (_content->closeAfterClick) Close();
}
