/*
 * Hosts a language selector in a popup and tells the opener when it has closed. OnCreated spawns
 * the selector, and Init sets its depth and refreshes it.
 */
#include "screens/social/PopupChangeLanguage.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "screens/social/CmpLanguageSelector.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(PopupChangeLanguageContent, void, shouldCloseWhenDimClicked)
KV_RECORD(PopupChangeLanguage, PopupWindow, titleLabel_KivLabel, SelectorContainer_Transform)

constexpr int SELECTOR_DEPTH = 10;

void PopupChangeLanguage::OnCreated() {
    instance = this;
    _languageSelector = CmpLanguageSelector::Spawn(SelectorContainer_Transform);
}

void PopupChangeLanguage::SetContent(const UIContent& c) {
    content = c.As<PopupChangeLanguageContent>();
    // Without content a tap on the dim closes the popup; with content its flag decides.
    closeWithDim = !content || content->shouldCloseWhenDimClicked;
}

void PopupChangeLanguage::Init() {
    UIBase::Init();
    _languageSelector->SetDepthOffset(SELECTOR_DEPTH);
    _languageSelector->Refresh();
}

void PopupChangeLanguage::Refresh() { titleLabel_KivLabel->LocalizeNow(); }

Routine PopupChangeLanguage::TransOutCR() {
    // Waiting for the base first means that the callback runs after the transition, not during it.
    co_yield PopupWindow::TransOutCR();
    if (content) SafeInvoke(content->callback);
}
