#include "screens/social/CmpLanguage.hpp"
#include "content/KivLoc.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpLanguage, KivCmp, LanguageButton_KivButton, LanguageButton_Sprite, Flag_Sprite,
          NameLabel_KivLabel)

Ref<CmpLanguage> CmpLanguage::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpLanguage>(parent);
}

void CmpLanguage::SetContent(eKivLocLanguage newLanguage, std::function<void(eKivLocLanguage)> onClick) {
    language = newLanguage;
    LanguageButton_KivButton->clickCallback = [newLanguage, onClick = std::move(onClick)] {
        onClick(newLanguage);
    };
    Refresh();
}

void CmpLanguage::Refresh() {
    LanguageButton_Sprite->SetSprite(language == KivLoc::currentLanguage ? "Button_Yellow" : "Button_Blue");
    Flag_Sprite->SetSprite("LanguageUI_" + std::string(NameOf(language)) + "Icon");
    if (KivLoc::LanguageShouldUseDynamicFont(language)) NameLabel_KivLabel->UseDynamicFont(true);
    NameLabel_KivLabel->SetText(GetLocalizedGlobalLanguageName(language));
}
