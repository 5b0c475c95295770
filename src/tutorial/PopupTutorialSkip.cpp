/*
 * Wires the two buttons of the popup to their outcomes. Playing just clears a flag and closes the
 * window, while skipping first asks PlayerDataMediator and changes the player's data only in the
 * success callback.
 */
#include "tutorial/PopupTutorialSkip.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "engine/core/Record.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupTutorialSkip, PopupWindow, RookieButton_KivButton, ProButton_KivButton)

void PopupTutorialSkip::OnCreated() {
    RookieButton_KivButton->clickCallback = [this] { PlayTutorialClicked(); };
    ProButton_KivButton->clickCallback = [this] { SkipTutorialClicked(); };
}

void PopupTutorialSkip::PlayTutorialClicked() {
    TutorialManager::skippedTutorial = false;
    Close();
}

// Without an answer the player may choose again.
void PopupTutorialSkip::SkipTutorialClicked() {
    const auto release = [] { ScreenOverlay::instance->EnableTutorialClickShield(false); };
    // The popup may be gone when the answer comes, so self is tested before Close; the flags are
    // set either way. release also serves as the failure callback, so both outcomes lift the click
    // shield.
    const auto skipped = [self = Ref(this), release] {
        release();
        TutorialManager::skippedTutorial = PlayerManager::playerData->finishedTutorial = true;
        TutorialManager::SetTutorialTrackingId(PlayerManager::playerData->tutorialId = -1);
        if (self) self->Close();
    };
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    PlayerDataMediator::SkipTutorial(PlayerManager::playerData->tutorialId, skipped, release);
}
