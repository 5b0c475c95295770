/*
 * Opens a support mail, the chat or the forum, and switches the ping display. These actions are
 * static and touch no member of the popup, so they work without one. The switch lives in the local
 * settings, and Tick copies it to the marker on the button, so a change made elsewhere shows too.
 */
#include "screens/social/PopupHelp.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/BuildSettings.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Device.hpp"
#include "engine/device/Services.hpp"
#include "hub/App.hpp"
#include "platform/WebPages.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupHelp, PopupWindow, MailButton_KivButton, ChatButton_KivButton, PingButton_KivButton,
          PingOff_Transform)

void PopupHelp::SupportEmail() {
    const std::string body = Formatted(
        "Please enter your message here\n\n\n\n______\n\nPlease Do Not Modify This\n\nPlayer ID: {0}\n\n"
        "Device: {1}\n\nOS: {2}\n\nGame Version: {3}\n\n______",
        PlayerManager::PlayerCode(), Device::Model(), Device::SystemText(), BuildSettings::VersionString());
    // Spaces and line breaks cannot stand as they are in a mailto link, so subject and body are
    // encoded.
    Services::OpenLink("mailto:" + WebPages::SupportMail() + "?subject=" +
                       PercentEncoded("Morvane Support Request") + "&body=" + PercentEncoded(body));
}

void PopupHelp::ClickedDiscord() {
    // Without an address the tap does nothing.
    if (!WebPages::Chat().empty()) Services::OpenLink(WebPages::Chat());
}

void PopupHelp::ClickedReddit() {
    if (!WebPages::Forum().empty()) Services::OpenLink(WebPages::Forum());
}

void PopupHelp::ShowPing() {
    // A reference, so that the flip lands in the settings themselves. The sound then goes by the
    // new value, and the save comes last to include it.
    bool& shown = App::localSettings->enableShowPing;
    shown = !shown;
    KivAudio::PlaySound(shown ? eSoundFXType::UI_Click : eSoundFXType::UI_Click_Negative);
    App::SaveSettingsLocally();
}

void PopupHelp::OnCreated() {
    MailButton_KivButton->clickCallback = &SupportEmail;
    ChatButton_KivButton->clickCallback = &ClickedDiscord;
    PingButton_KivButton->clickCallback = &ShowPing;
    // ShowPing plays its own sound, which differs between on and off.
    PingButton_KivButton->playSoundDirectFromCode = true;
}

void PopupHelp::Tick(float dt) {
    PopupWindow::Tick(dt);
    SetActiveTo(PingOff_Transform, !App::localSettings->enableShowPing);
}
