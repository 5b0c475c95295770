#include "screens/social/PopupChangeLanguage.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "screens/social/CmpLanguage.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(PopupChangeLanguageContent, void, shouldCloseWhenDimClicked)
KV_RECORD(PopupChangeLanguage, PopupWindow, titleLabel_KivLabel, LanguageGrid_Grid)

void PopupChangeLanguage::OnCreated() {
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        languages.push_back(CmpLanguage::Spawn(LanguageGrid_Grid->transform));
        languages.back()->SetContent(eKivLocLanguage(i),
                                     [this](eKivLocLanguage language) { Choose(language); });
    }
    LanguageGrid_Grid->Reposition();
}

void PopupChangeLanguage::SetContent(const UIContent& c) {
    UIBase::SetContent(c);
    content = c.As<PopupChangeLanguageContent>();
    closeWithDim = !content || content->shouldCloseWhenDimClicked;
}

void PopupChangeLanguage::Init() {
    UIBase::Init();
    Refresh();
}

void PopupChangeLanguage::Choose(eKivLocLanguage language) {
    if (language != KivLoc::currentLanguage) {
        KivLoc::ChangeLanguage(language);
        KivUI::LocalizationChanged(language);
        Morvane::localSettings->language = language;
    }
    Refresh();
}

void PopupChangeLanguage::Refresh() {
    titleLabel_KivLabel->LocalizeNow();
    for (const auto& language : languages) language->Refresh();
}

Routine PopupChangeLanguage::TransOutCR() {
    co_yield PopupWindow::TransOutCR();
    if (content) SafeInvoke(content->callback);
}
