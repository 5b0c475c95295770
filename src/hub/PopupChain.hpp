#pragma once
#include "core/RoutineHost.hpp"
#include "hub/HubState.hpp"
#include "ui/KivUI.hpp"

// What the steps of the hub's chain of popups share. The steps are listed in MorvanePopupChain.cpp.

Routine CheckForArenaUnlockCR();   // the first-time flow takes this step by itself

// Before each step, and between the messages of one: the player may open something meanwhile, and a message may end with
// a chest, a lesson or an upgrade.
KeepWaiting UntilPlayerIsBack();

// Tells when it is gone, also when something else had to close before it.
template <class T> Signal QueueMessage(UIContent content = {}) {
    const Signal gone;
    KivUI::Queue<T>(std::move(content), {.onGone = gone});
    return gone;
}

// From the next frame on, by when one that was just queued is shown.
template <class T> Routine WhileShownCR() {
    do co_yield NextFrame{};
    while (KivUI::IsShowingUI<T>());
}
