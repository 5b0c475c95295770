#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "core/KivUtils.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "hub/ClickShield.hpp"
#include "hub/HubState.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpArenaCard.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/home/PopupCollectIdleCrowns.hpp"
#include "screens/home/PopupDailyBonus.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/store/PopupOffer.hpp"
#include "tutorial/Lessons.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"

constexpr int NEARLY_THERE = 50;   // trophies that are missing to the next arena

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

// The overlay may still slide: who has closed the last message goes on at once.
KeepWaiting UntilPlayerIsBack() {
    return {[] {
        return Morvane::instance->State() == ApplicationState::MainScreen &&
               (!KivUI::IsTopUI<ScreenMain>() || KivUI::TransitionInProgress() ||
                ScreenMain::instance->scrollViewIsMoving || InnerScreenHome::InNetworkCall());
    }};
}

static Routine ShowChestChangesCR() {
    InnerScreenHome::instance->UpdateChests(1, false);
    co_yield InnerScreenHome::instance->WaitForChestsCR();
}

Routine CheckForArenaUnlockCR() {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    if (!home) co_return;
    const ClickShield shield;
    if (PlayerManager::persistentDeviceData->showUnlockedTier)
        co_yield ScreenOverlay::OnShowUnlockArenaCR();
    else
        co_yield home->ArenaContainer_CmpArenaCard->UpdateArenaComponentCR();
}

// One at a time, for the chest of one would close the next.
static Routine CheckForDailyBonusInitiatives() {
    if (!PlayerManager::IsFinishedFTUE()) co_return;
    std::vector<Ptr<DailyBonusInitiativeData>> due;
    for (const auto& bonus : PlayerManager::dbis.GetList())
        if (bonus->Def() && bonus->collectedStep < bonus->rewardStep) due.push_back(bonus);
    std::ranges::stable_sort(due,
                             [](auto& a, auto& b) { return DailyBonusInitiativeData::Sort(*a, *b) < 0; });
    for (const auto& bonus : due) {
        const auto def = bonus->Def();
        co_yield UntilPlayerIsBack();
        const Signal gone = QueueMessage<PopupDailyBonus>(
            DailyBonusContent{def->id, bonus->collectedStep, def->RewardInsts(), def->dayContent});
        co_yield gone;
        co_yield PopupDailyBonus::handOver;
    }
}

static Routine CheckForIdleCrownsCR() {
    const int crowns = std::exchange(PlayerManager::playerData->numIdleCrowns, 0);
    if (crowns < 1) co_return;
    const Signal gone = QueueMessage<PopupCollectIdleCrowns>(PopupCollectIdleCrownsContent{crowns});
    co_yield gone;
}

static void TellOfNextArena() {
    const bool isHighest = DefManager::arenaDefs->IsMaxArena(PlayerManager::ArenaTier(), UtcNow());
    const auto next = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier() + 1);
    if (isHighest || !next || next->trophyUpperLimit - PlayerManager::Trophies() >= NEARLY_THERE) return;
    TipTours::ShowOnce(SeenFlag::AlmostAtNextArena,
                       {{"arena", {InnerScreenHome::instance->ArenaContainer_CmpArenaCard->transform}}});
}

// A tab that has opened loses its lock, which may begin the lesson about it.
static Routine RestoreHubCR() {
    SpawnSPFromMatch();
    ScreenMain::instance->RefreshNavButtons();
    ScreenMain::ShowMainHudElements();
    if (!TutorialManager::InAnyTutorial()) TellOfNextArena();
    co_return;
}

// In the order in which the player meets them. One that has nothing to say takes no time.
constexpr Routine (*STEPS[])() = {
    ShowChestChangesCR,
    CheckForArenaUnlockCR,
    CheckForTutorialsCR,
    Morvane::ShowRateUsCR,
    CheckForNewOffersCR,
    CheckForQuestDialogCR,
    CheckForEndOfSeasonCR,
    CheckForNewSeasonCR,
    InnerScreenEvents::CheckForTodaysChallengeCR,
    Morvane::CheckForNewNewsCR,
    CheckForDailyBonusInitiatives,
    CheckForIdleCrownsCR,
    WaitForQuestCardCR,
    RestoreHubCR,
};

// What the player should see on coming to Home, one after the other and never two at once.
Routine Morvane::CheckForPopupCrazinessCR() {
    if (inPopupCrazyLand || TutorialManager::InAnyTutorial()) co_return;
    const PopupChainFlag running(this);
    co_yield UntilCalm();
    for (const auto step : STEPS) {
        co_yield UntilPlayerIsBack();
        if (state != ApplicationState::MainScreen) co_return;   // the player has gone on to a match
        if (ScreenMain::instance->selected != eMainSelectionType::Home)
            break;   // the rest is told at the next arrival
        co_yield step();
    }
    ScreenOverlay::instance->CountUpGoals();
}
