#pragma once
#include "hub/HubState.hpp"
#include "ui/KivUI.hpp"

// What the steps of the hub's chain of popups wait for. The steps are listed in MorvanePopupChain.cpp.

Routine CheckForArenaUnlockCR();   // the first-time flow takes this step by itself

// From the next frame on, by when one that was just queued is shown.
template <class T> Routine WhileShownCR() {
    do co_yield NextFrame{};
    while (KivUI::IsShowingUI<T>());
}
