/*
 * Shows a chest's icon and records one of two answers, but acts on it only when the popup has
 * gone. The buttons and the dim store the answer and call Close; TransOutCR reads it after the
 * base transition and either opens the slot that holds the chest or tells the caller and starts
 * play. SetContent has to come first, as it supplies the chest.
 */
#include "screens/home/PopupChestsFull.hpp"
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(PopupChestsFullContent, void, chest)
KV_RECORD(PopupChestsFull, PopupWindow, ChestIcon_Sprite, yesButton_KivButton, noButton_KivButton)

void PopupChestsFull::SetContent(const UIContent& c) {
    // An answer left from an earlier showing would otherwise be carried out when this one closes.
    answer = eAnswer::None;
    content = c.As<PopupChestsFullContent>();
    if (!content || !content->chest) return;
    const auto def = KivDefinition::LookupDefinition<ChestDef>(content->chest->chestDefId);
    ChestIcon_Sprite->SetSprite(def ? def->icon : "");
}

void PopupChestsFull::OnCreated() {
    yesButton_KivButton->clickCallback = [this] { ClickedYes(); };
    noButton_KivButton->clickCallback = [this] { ClickedNo(); };
}

void PopupChestsFull::CloseWith(eAnswer given) {
    answer = given;
    Close();
}

void PopupChestsFull::OpenSound() { KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical); }
void PopupChestsFull::RestoreOverlay() { ScreenMain::ShowMainHudElements(); }

Routine PopupChestsFull::TransOutCR() {
    co_yield PopupWindow::TransOutCR();
    if (!content) co_return;
    if (answer == eAnswer::Open) {
        for (const auto& slot : InnerScreenHome::instance->chestSlots)
            if (slot->chest == content->chest) GAME::RunCR(OpenChestCR(slot));
    } else if (answer == eAnswer::PlayAnyway) {
        SafeInvoke(content->clickedNo);
        InnerScreenHome::instance->OnPlayButtonClicked(true);
    }
}

// As soon as nothing moves any more.
Routine PopupChestsFull::OpenChestCR(Ref<CmpChestSlot> slot) {
    // The shield is up only for the wait, so that nothing else is pressed before the chest opens.
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    co_yield UntilCalm();
    ScreenOverlay::instance->EnableTutorialClickShield(false);
    // The slot may have gone during the wait.
    if (slot) slot->OpenClicked();
}
