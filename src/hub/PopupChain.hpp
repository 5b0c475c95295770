#pragma once
#include "core/RoutineHost.hpp"
#include "hub/HubState.hpp"
#include "ui/KivUI.hpp"

// What the steps of the hub's chain of popups wait for. The steps are listed in MorvanePopupChain.cpp.

Routine CheckForArenaUnlockCR();   // the first-time flow takes this step by itself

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
