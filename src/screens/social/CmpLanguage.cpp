/*
 * Shows one language as a button and passes a tap on to whoever filled it. SetContent keeps the
 * language and the callback, then lets Refresh draw the look. Refresh compares with the game's
 * current language at that moment, so it has to run again after a change.
 */
#include "screens/social/CmpLanguage.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpLanguage, KivCmp, LanguageButton_KivButton, LanguageButton_Sprite, Flag_Sprite,
          NameLabel_KivLabel)

Ref<CmpLanguage> CmpLanguage::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpLanguage>(parent);
}

void CmpLanguage::SetContent(eKivLocLanguage newLanguage, std::function<void(eKivLocLanguage)> onClick) {
    language = newLanguage;
    // The callback holds its own copy of the language; a later SetContent replaces both together.
    LanguageButton_KivButton->clickCallback = [newLanguage, onClick = std::move(onClick)] {
        SafeInvoke(onClick, newLanguage);
    };
    Refresh();
}

void CmpLanguage::Refresh() {
    const bool isSelected = language == KivLoc::currentLanguage;
    LanguageButton_Sprite->SetSprite(isSelected ? "Button_Yellow" : "Button_Blue");
    GameDefinition().SetSelectionGradColor(LanguageButton_Sprite, isSelected);
    NameLabel_KivLabel->SetStroke(isSelected ? eLabelStrokeType::DarkOrange : eLabelStrokeType::DarkBlue);
    Flag_Sprite->SetSprite("LanguageUI_" + std::string(NameOf(language)) + "Icon");
    // Asks about this button's language, not the game's, since the name is written in its own
    // script.
    NameLabel_KivLabel->UseDynamicFont(KivLoc::LanguageShouldUseDynamicFont(language));
    NameLabel_KivLabel->SetText(GetLocalizedGlobalLanguageName(language));
}
