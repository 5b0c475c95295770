#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpLanguage;
class Grid;
class KivLabel;

struct PopupChangeLanguageContent {
    std::function<void()> callback;   // once it has closed
    bool shouldCloseWhenDimClicked = true;
};

// Lets the player choose the game's language. Everything changes with the tap; whoever opened it saves the choice.
class PopupChangeLanguage : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    Routine TransOutCR() override;

private:
    void Choose(eKivLocLanguage language);
    void Refresh();

    Ref<KivLabel> titleLabel_KivLabel;
    Ref<Grid> LanguageGrid_Grid;
    std::vector<Ref<CmpLanguage>> languages;
    Ptr<PopupChangeLanguageContent> content;
};
