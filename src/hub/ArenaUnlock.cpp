/*
 * Plays the unlocking of an arena: the card on the home page updates first, then the ladder popup
 * opens, and last the device record notes what the player has seen. Each routine yields the next
 * one, so a step starts when the one before it has ended. The two device fields, the pending
 * unlock and the highest arena seen, are saved separately.
 */
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "hub/ClickShield.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpArenaCard.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/seasons/PopupArenaLadder.hpp"
#include "ui/GAME.hpp"

void ScreenMain::ShowArenaPopup(bool closeAfterUnlock, bool sfx) {
    GAME::RunCR(ShowArenaPopupCR(closeAfterUnlock, sfx));
}

// With closeAfterUnlock the flag is cleared last: a game that ends in the middle of an unlock plays it again.
Routine ScreenMain::ShowArenaPopupCR(bool closeAfterUnlock, bool sfx) {
    // Held across the wait, so the flag is read from and cleared on the same record.
    const Ptr<DevicePersistentData> device = PlayerManager::persistentDeviceData;
    KivUI::Show<PopupArenaLadder>(PopupArenaLadderContent{device->showUnlockedTier, closeAfterUnlock});
    if (sfx) KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    if (closeAfterUnlock) co_yield WhileShownCR<PopupArenaLadder>();
    // The exchange clears the flag and tells whether it was set, so an ordinary visit to the
    // ladder writes nothing to the device.
    if (std::exchange(device->showUnlockedTier, false)) device->Save();
}

Routine ScreenMain::UnlockArenaCR() {
    co_yield InnerScreenHome::instance->ArenaContainer_CmpArenaCard->UpdateArenaComponentCR();
    co_yield ShowArenaPopupCR(true, false);
}

Routine ScreenOverlay::OnShowUnlockArenaCR() {
    // Lives as long as this routine, so the early return below lowers the shield too.
    const ClickShield shield;
    co_yield ScreenMain::UnlockArenaCR();
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    if (device.highestArenaSeen == PlayerManager::HighestArenaTier()) co_return;
    device.highestArenaSeen = PlayerManager::HighestArenaTier();
    device.Save();
    InnerScreenHome::instance->ArenaContainer_CmpArenaCard->RefreshArenaNewFlag();
}
