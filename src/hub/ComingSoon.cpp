// Everything that the player can ask for and that has no screen yet. An operation leaves this file when its screen
// arrives; a page of the hub arrives with its line in the work scene.
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/popups/PopupDialogue.hpp"

void ScreenMain::ComingSoonPopup() {
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    Morvane::QueuePopupDialogue({.title = KivLoc::GetText("ui_coming_soon_title"),
                                 .message = KivLoc::GetText("ui_coming_soon_body"),
                                 .buttonText = KivLoc::GetText("ui_common_ok")});
}
