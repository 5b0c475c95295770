/*
 * Fills a question window from its content and turns the two buttons into callbacks. Yes is wired
 * directly, while no shares OnCloseClicked with the close button and the dim. The content must
 * stay in place until the closing transition, because RestoreOverlay still reads it.
 */
#include "ui/popups/PopupConfirmChoice.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(YesNoContent, void, title, message, yes, no, removeBackButtonMask, removeProfileMask,
          showExitButton, tapDimToClose)
KV_RECORD(PopupConfirmChoice, PopupWindow, yesButton_KivButton, noButton_KivButton, titleLabel_Label,
          questionLabel_Label, yesButtonLabel_Label, noButtonLabel_Label)

void PopupConfirmChoice::OnCreated() {
    yesButton_KivButton->clickCallback = [this] {
        // Without content a yes does nothing, while a no still closes the window.
        if (!_content) return;
        Close();
        SafeInvoke(_content->yesCallback);
    };
    noButton_KivButton->clickCallback = [this] { OnCloseClicked(); };
}

void PopupConfirmChoice::SetContent(const UIContent& content) {
    _content = content.As<YesNoContent>();
    // A popup without content can still be tapped away.
    closeWithDim = !_content || _content->tapDimToClose;
    if (!_content) return;
    ShowCloseButton(_content->showExitButton);
    questionLabel_Label->SetText(_content->message);
    titleLabel_Label->SetText(_content->title);
    yesButtonLabel_Label->SetText(_content->yes.empty() ? KivLoc::GetText("generic_yes") : _content->yes);
    noButtonLabel_Label->SetText(_content->no.empty() ? KivLoc::GetText("generic_no") : _content->no);
}

void PopupConfirmChoice::OnCloseClicked() {
    Close();
    if (_content) SafeInvoke(_content->noCallback);
}

void PopupConfirmChoice::RestoreOverlay() {
    if (!_content) return PopupWindow::RestoreOverlay();
    OverlayElementType& mask = overlayBefore.mask;
    // The saved mask is trimmed before the base class restores from it; afterwards it would have
    // no effect.
    if (_content->removeBackButtonMask) mask = Without(mask, OverlayElementType::backButton);
    if (_content->removeProfileMask) mask = Without(mask, OverlayElementType::playerProfileTab);
    // Runs before the overlay is restored, so the restored state has the last word.
    SafeInvoke(_content->onClosing);
    PopupWindow::RestoreOverlay();
}
