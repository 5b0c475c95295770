#pragma once
#include "ui/popups/PopupWindow.hpp"

// Lets the player choose between the scripted battle and going straight to the matches. Only scripts show it.
class PopupTutorialSkip : public PopupWindow {
public:
    void OnCreated() override;

private:
    void PlayTutorialClicked();
    void SkipTutorialClicked();

    Ref<KivButton> RookieButton_KivButton, ProButton_KivButton;
};
