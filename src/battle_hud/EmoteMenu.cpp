/*
 * Slides the emote bar between its closed and open heights and keeps the toggle button moving with
 * it. Opening and closing both go through ShowState, which stops the running slide and sets
 * isOpen, and then start SlideCR, which takes its direction from isOpen. That order matters, since
 * a slide begun earlier would head for the old goal.
 */
#include "battle_hud/EmoteMenu.hpp"
#include "account/PlayerManager.hpp"
#include "battle_hud/CmpEmoteButton.hpp"
#include "core/KivMath.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(EmoteMenu, Component, emoteButtonClosedY, emoteButtonOpenY, emoteBarClosedY, emoteBarOpenY,
          emoteMenuSpeed, RuvududoEmoteButton_KivButton, EmotePanel_Transform, EmoteBar_Transform,
          EmoteIcon_Transform, CloseIcon_Transform, RuvududoEmoteContainer_Grid)

void EmoteMenu::SetUp(bool isOurs) {
    KivCmp::CleanupKivCmpList(emoteButtons);
    SetActiveTo(object, isOurs);
    ShowState(false);
    Place(emoteBarClosedY);
    // The opponent's menu ends here, closed and without buttons.
    if (!isOurs || !PlayerManager::playerData) return;
    for (int slot = 0; slot < DefManager::emoteDataFile->emoteSlots; ++slot) {
        const auto button = CmpEmoteButton::Spawn(RuvududoEmoteContainer_Grid->transform);
        button->transform->SetSiblingIndex(slot);
        button->SetContent(PlayerManager::EmoteDefIdAtSlotIndex(slot));
        emoteButtons.push_back(button);
    }
    RuvududoEmoteContainer_Grid->Reposition();
}

void EmoteMenu::Open() {
    ShowState(true);
    slide = RoutineHost::StartCR(SlideCR());
}

void EmoteMenu::Close() {
    ShowState(false);
    slide = RoutineHost::StartCR(SlideCR());
}

void EmoteMenu::ShowState(bool open) {
    RoutineHost::StopCR(slide);
    isOpen = open;
    SetActiveTo(EmoteIcon_Transform, !open);
    SetActiveTo(CloseIcon_Transform, open);
    // Emotes stay dead during the slide in either direction; SlideCR revives them at the end of an
    // opening.
    for (const auto& button : emoteButtons) button->SetButtonFunctionality(false);
}

// The buttons answer only once the bar has come to rest below.
Routine EmoteMenu::SlideCR() {
    const float goal = isOpen ? emoteBarOpenY : emoteBarClosedY,
                speed = isOpen ? -emoteMenuSpeed : emoteMenuSpeed;
    // Starts from the present height, so a change of mind halfway does not make the bar jump.
    for (float y = EmoteBar_Transform->LocalPosition().y; y != goal;) {
        // The clamp lands exactly on the goal, without which y != goal might never turn false.
        // From 100 down to 20 at 400 units a second, frames of 0.05 s give 80, 60, 40, 20. The
        // open height must not exceed the closed one.
        y = std::clamp(y + speed * RoutineHost::dt, emoteBarOpenY, emoteBarClosedY);
        Place(y);
        co_yield NextFrame{};
    }
    for (const auto& button : emoteButtons) button->SetButtonFunctionality(isOpen);
}

void EmoteMenu::Place(float barY) {
    SetLocalY(EmoteBar_Transform, barY);
    // The panel vanishes only when the bar is fully closed, so it stays visible while closing.
    SetActiveTo(EmotePanel_Transform, barY < emoteBarClosedY);
    SetLocalY(
        RuvududoEmoteButton_KivButton->transform,
        Lerp(emoteButtonOpenY, emoteButtonClosedY, KivMath::Share(barY, emoteBarOpenY, emoteBarClosedY)));
}
