#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpArenaCard.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/KivUI.hpp"

// Set while the chain runs, and cleared also when a step of it fails.
struct PopupChainFlag {
    explicit PopupChainFlag(const Ref<Morvane>& application) : application(application) {
        application->inPopupCrazyLand = true;
    }
    ~PopupChainFlag() {
        if (application) application->inPopupCrazyLand = false;
    }
    Ref<Morvane> application;
};

static KeepWaiting UntilCalm() {
    return {[] { return ScreenOverlay::instance->inScreenTransition || KivUI::TransitionInProgress(); }};
}

// What the player should see on coming to the hub, one after the other and never two at once.
Routine Morvane::CheckForPopupCrazinessCR() {
    if (inPopupCrazyLand) co_return;
    const PopupChainFlag running(this);
    const auto& home = InnerScreenHome::instance;
    if (home && ScreenMain::instance->selected == eMainSelectionType::Home) {
        home->UpdateChests(1, false);
        co_yield home->WaitForChestsCR();
    }
    co_yield ShowArenaChangesCR();
    FinishPopupChain();
}

Routine Morvane::ShowArenaChangesCR() {
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    co_yield UntilCalm();
    if (InnerScreenHome::instance)
        co_yield InnerScreenHome::instance->ArenaContainer_CmpArenaCard->UpdateArenaComponentCR();
    ScreenOverlay::instance->EnableTutorialClickShield(false);
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    if (!device.showUnlockedTier) co_return;
    device.showUnlockedTier = false;
    device.Save();
}

void Morvane::FinishPopupChain() {
    if (!KivUI::IsShowingPopup()) {
        ScreenMain::instance->RefreshNavButtons();
        ScreenMain::ShowMainHudElements();
    }
    ScreenOverlay::instance->CountUpGoals();
}
