#pragma once
#include "ui/popups/PopupWindow.hpp"

// How the game goes, and whom to ask about the rest.
class PopupHelp : public PopupWindow {
public:
    static void SupportEmail();
    static void ClickedDiscord();
    static void ClickedReddit();
    static void ShowPing();   // switches the display of the connection in battles

    void OnCreated() override;
    void Tick(float dt) override;

private:
    Ref<KivButton> MailButton_KivButton, ChatButton_KivButton, PingButton_KivButton;
    Ref<Transform> PingOff_Transform;
};
