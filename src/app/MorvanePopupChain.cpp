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
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/store/PopupOffer.hpp"
#include "screens/team/PopupCardDetails.hpp"
#include "screens/team/PopupLevelUp.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tutorial/Lessons.hpp"
#include "tutorial/PopupTip.hpp"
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

// The player may open something between two steps, and a step may end with a chest.
static KeepWaiting UntilPlayerIsBack() {
    return {[] {
        return KivUI::IsShowingPopup() || KivUI::IsShowingUI<ScreenChestUnlock>() ||
               InnerScreenHome::InNetworkCall();
    }};
}

static Routine ShowChestChangesCR() {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    if (!home || ScreenMain::instance->selected != eMainSelectionType::Home) co_return;
    home->UpdateChests(1, false);
    co_yield home->WaitForChestsCR();
}

Routine CheckForArenaUnlockCR() {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    if (!home) co_return;
    const ClickShield shield;
    co_yield UntilCalm();
    if (PlayerManager::persistentDeviceData->showUnlockedTier)
        co_yield ScreenOverlay::OnShowUnlockArenaCR();
    else
        co_yield home->ArenaContainer_CmpArenaCard->UpdateArenaComponentCR();
}

// A lesson may end with a card's details open, and the player may go on to upgrade the card. Or the page that it has led
// to tells what it is.
static Routine OfferLessonCR() {
    co_yield CheckForTutorialsCR();
    co_yield KeepWaiting{[] {
        return KivUI::IsShowingUI<PopupCardDetails>() || KivUI::IsShowingUI<ScreenLevelUp>() ||
               KivUI::IsShowingUI<PopupLevelUp>() || KivUI::IsShowingUI<PopupTip>();
    }};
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
        co_yield UntilCalm();
        const Signal gone = QueueMessage<PopupDailyBonus>(
            DailyBonusContent{def->id, bonus->collectedStep, def->RewardInsts(), def->dayContent});
        co_yield gone;
        co_yield PopupDailyBonus::handOver;
    }
}

static Routine CheckForIdleCrownsCR() {
    const int crowns = std::exchange(PlayerManager::playerData->numIdleCrowns, 0);
    if (crowns < 1) co_return;
    co_yield UntilCalm();
    const Signal gone = QueueMessage<PopupCollectIdleCrowns>(PopupCollectIdleCrownsContent{crowns});
    co_yield gone;
}

// In the order in which the player meets them. A step ends when what it has shown is gone.
constexpr Routine (*STEPS[])() = {
    ShowChestChangesCR,         WhileShownCR<PopupTip>,
    CheckForArenaUnlockCR,      OfferLessonCR,
    Morvane::ShowRateUsCR,      CheckForNewOffersCR,
    CheckForQuestDialogCR,      CheckForEndOfSeasonCR,
    CheckForNewSeasonCR,        InnerScreenEvents::CheckForTodaysChallengeCR,
    Morvane::CheckForNewNewsCR, CheckForDailyBonusInitiatives,
    CheckForIdleCrownsCR,       WaitForQuestCardCR,
};

static void TellOfNextArena() {
    const bool isHighest = DefManager::arenaDefs->IsMaxArena(PlayerManager::ArenaTier(), UtcNow());
    const auto next = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier() + 1);
    if (isHighest || !next || next->trophyUpperLimit - PlayerManager::Trophies() >= NEARLY_THERE) return;
    TipTours::ShowOnce(SeenFlag::AlmostAtNextArena,
                       {{"arena", {InnerScreenHome::instance->ArenaContainer_CmpArenaCard->transform}}});
}

// A tab that has opened loses its lock, which may begin the lesson about it.
static void RestoreHub() {
    ScreenMain::instance->RefreshNavButtons();
    ScreenMain::ShowMainHudElements();
    if (!TutorialManager::InAnyTutorial() && ScreenMain::instance->selected == eMainSelectionType::Home)
        TellOfNextArena();
}

static void FinishPopupChain() {
    SpawnSPFromMatch();
    if (KivUI::IsShowingPopup())   // that the player has opened
        WhenHubIsFree(RestoreHub);
    else
        RestoreHub();
    ScreenOverlay::instance->CountUpGoals();
}

// What the player should see on coming to the hub, one after the other and never two at once.
Routine Morvane::CheckForPopupCrazinessCR() {
    if (inPopupCrazyLand || TutorialManager::InAnyTutorial()) co_return;
    const PopupChainFlag running(this);
    for (const auto step : STEPS) {
        co_yield UntilPlayerIsBack();
        if (state != ApplicationState::MainScreen) co_return;   // the player has gone on to a match
        co_yield step();
    }
    co_yield UntilPlayerIsBack();
    FinishPopupChain();
}
