#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class KivLabel;
class Sprite;

// A language that the player can choose, named as its speakers name it.
class CmpLanguage : public KivCmp {
public:
    static Ref<CmpLanguage> Spawn(const Ref<Transform>& parent);
    void SetContent(eKivLocLanguage newLanguage, std::function<void(eKivLocLanguage)> onClick);
    void Refresh();   // the game's present language looks chosen

    Ref<KivButton> LanguageButton_KivButton;
    Ref<Sprite> LanguageButton_Sprite, Flag_Sprite;
    Ref<KivLabel> NameLabel_KivLabel;

private:
    eKivLocLanguage language{};
};
