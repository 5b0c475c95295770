/*
 * Builds one button per language and switches the game when one is tapped. The tap returns through
 * the button's callback to LanguageChanged, which changes the language, tells the UI, notes the
 * result in the local settings and redraws. Destroy gives the buttons back, and Spawn fills the
 * grid anew.
 */
#include "screens/social/CmpLanguageSelector.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/App.hpp"
#include "screens/social/CmpLanguage.hpp"
#include "screens/social/PopupChangeLanguage.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(CmpLanguageSelector, KivCmp, LanguageGrid_Grid)

constexpr int BUTTON_DEPTH = 10;   // above the selector

Ref<CmpLanguageSelector> CmpLanguageSelector::Spawn(const Ref<Transform>& parent) {
    const auto selector = ObjFromPrefab<CmpLanguageSelector>(parent);
    selector->Initialize();   // also one from the pool, which has given its buttons back
    return selector;
}

void CmpLanguageSelector::Initialize() {
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        const auto& button = _languages.emplace_back(CmpLanguage::Spawn(LanguageGrid_Grid->transform));
        button->SetContent(eKivLocLanguage(i), [this](eKivLocLanguage chosen) { LanguageChanged(chosen); });
        // Keeps the children in the order of the enum, so that Reposition lays them out in that
        // order.
        button->transform->SetSiblingIndex(i);
    }
    LanguageGrid_Grid->Reposition();
}

void CmpLanguageSelector::Refresh() {
    if (PopupChangeLanguage::instance) PopupChangeLanguage::instance->Refresh();
    for (const auto& button : _languages) button->Refresh();
}

void CmpLanguageSelector::LanguageChanged(eKivLocLanguage language) {
    // A tap on the present language changes nothing, but still redraws.
    if (language != KivLoc::currentLanguage) {
        KivLoc::ChangeLanguage(language);
        KivUI::LocalizationChanged(language);
        // Read back from KivLoc after the change, so the setting holds the language really in use.
        App::localSettings->language = KivLoc::currentLanguage;
    }
    Refresh();
}

void CmpLanguageSelector::SetDepthOffset(int offset) {
    KivCmp::SetDepthOffset(offset);
    for (const auto& button : _languages) button->SetDepthOffset(offset + BUTTON_DEPTH);
}

void CmpLanguageSelector::Destroy() {
    // Initialize only appends to the list, so the old buttons must be gone before this selector is
    // spawned again.
    CleanupKivCmpList(_languages);
    KivCmp::Destroy();
}
