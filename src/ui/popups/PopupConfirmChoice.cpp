#include "ui/popups/PopupConfirmChoice.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(YesNoContent, void, title, message, yes, no, removeBackButtonMask, removeProfileMask,
          showExitButton, tapDimToClose)
KV_RECORD(PopupConfirmChoice, UIBase, Dim_Sprite, Dim_KivButton, yesButton_KivButton, noButton_KivButton,
          exitButtonBacking_KivButton, titleLabel_Label, questionLabel_Label, yesButtonLabel_Label,
          noButtonLabel_Label)

void PopupConfirmChoice::OnCreated() {
    BindChildren(*object, *this);
    GAME::UseCloseSound(exitButtonBacking_KivButton);
}

std::function<void()> PopupConfirmChoice::CloseAnd(std::function<void()> action) {
    return [this, action = std::move(action)] {
        Close();
        SafeInvoke(action);
    };
}

void PopupConfirmChoice::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    _content = content.As<YesNoContent>();
    yesButton_KivButton->clickCallback = nullptr;
    noButton_KivButton->clickCallback = exitButtonBacking_KivButton->clickCallback =
        Dim_KivButton->clickCallback = CloseAnd(nullptr);
    if (!_content) return;
    yesButton_KivButton->clickCallback = CloseAnd(_content->yesCallback);
    noButton_KivButton->clickCallback = exitButtonBacking_KivButton->clickCallback =
        CloseAnd(_content->noCallback);
    Dim_KivButton->clickCallback = nullptr;
    if (_content->tapDimToClose) Dim_KivButton->clickCallback = CloseAnd(_content->noCallback);
    SetActiveTo(exitButtonBacking_KivButton, _content->showExitButton);
    questionLabel_Label->SetText(_content->message);
    titleLabel_Label->SetText(_content->title);
    yesButtonLabel_Label->SetText(_content->yes.empty() ? KivLoc::GetText("generic_yes") : _content->yes);
    noButtonLabel_Label->SetText(_content->no.empty() ? KivLoc::GetText("generic_no") : _content->no);
}

void PopupConfirmChoice::Init() {
    UIBase::Init();
    if (ScreenOverlay::instance) prevMask = ScreenOverlay::instance->currentMask;
    GAME::ShowOverlayBits(OverlayElementType::None);
}

Routine PopupConfirmChoice::TransInCR() {
    GAME::RunCR(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    co_yield FadeInCR(panel);
}

Routine PopupConfirmChoice::TransOutCR() {
    if (_content) {
        if (_content->removeBackButtonMask) prevMask = Without(prevMask, OverlayElementType::backButton);
        if (_content->removeProfileMask) prevMask = Without(prevMask, OverlayElementType::playerProfileTab);
        SafeInvoke(_content->onClosing);
    }
    GAME::ShowOverlayBits(prevMask);
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    co_yield FadeOutCR(panel);
}
