/*
 * Fills a message window from its content and lets its buttons, and at times the dimmed
 * background, answer through ButtonClicked. SetContent has to come before Init and before a click,
 * since both read `_content`. The transitions empty the overlay while the dialogue is up and bring
 * its former elements back at the end.
 */
#include "ui/PopupDialogue.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupDialogueContent, void, title, message, showButton, showCloseButton, canCloseWithEscape, buttonText, closeAfterClick)
KV_RECORD(PopupDialogue, UIBase, Dim_Sprite, Dim_KivButton, yesButton_KivButton, exitButtonBacking_KivButton, titleLabel_Label,
          messageLabel_Label, yesButtonLabel_Label, Window_Transform)

void PopupDialogue::OnCreated() {
    BindChildren(*object, *this);
    yesButton_KivButton->clickCallback = [this] { ButtonClicked(); };
    exitButtonBacking_KivButton->clickCallback = [this] { ButtonClicked(); };
}

void PopupDialogue::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    _content = content.As<PopupDialogueContent>();
    SetActiveTo(yesButton_KivButton, _content->showButton);
    SetActiveTo(exitButtonBacking_KivButton, _content->showCloseButton);
    // Cleared first, so that content without a close button doesn't inherit the handler of earlier
    // content.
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
    // Before there is content, the base class alone decides.
    return (!_content || _content->canCloseWithEscape) && UIBase::CanCloseWithEscape();
}

void PopupDialogue::ButtonClicked() {
    SafeInvoke(_content->buttonCallback);
    if (_content->closeAfterClick) Close();
}

Routine PopupDialogue::TransInCR() {
    // Has to be read before the next call empties the overlay.
    if (ScreenOverlay::instance) _previousMask = ScreenOverlay::instance->currentMask;
    GAME::ShowOverlayBits(OverlayElementType::None);
    // The dimming runs on its own beside the window's move, which is the one waited for.
    GAME::RunCR(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    co_yield MoveInCR(Window_Transform);
}

Routine PopupDialogue::TransOutCR() {
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    co_yield MoveOutCR(Window_Transform);
    GAME::ShowOverlayBits(_previousMask);
}
