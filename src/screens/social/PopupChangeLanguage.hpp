#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpLanguageSelector;
class KivLabel;

struct PopupChangeLanguageContent {
    std::function<void()> callback;   // once it has closed
    bool shouldCloseWhenDimClicked = true;
};

// Lets the player choose the game's language. Everything changes with the tap; whoever opened it saves the choice.
class PopupChangeLanguage : public PopupWindow {
public:
    static inline Ref<PopupChangeLanguage> instance;

    void Refresh();   // its title

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    Routine TransOutCR() override;

private:
    Ref<KivLabel> titleLabel_KivLabel;
    Ref<Transform> SelectorContainer_Transform;
    Ref<CmpLanguageSelector> _languageSelector;
    Ptr<PopupChangeLanguageContent> content;
};
