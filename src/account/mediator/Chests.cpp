/*
 * Sends the player's chest operations to the account server and shows what comes back. Opening,
 * finishing, unlocking, rushing and abandoning share one slot, curChestServerAction:
 * BeginChestAction claims it and raises the click shield, and EndChestAction frees it on success
 * and failure alike. Rewards go through ShowRewards to Morvane. An operation that claims the slot
 * has to reach EndChestAction on every path, or later chest actions are refused.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "core/RoutineHost.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"

// False means that another chest action is still running; the callers then return at once, send
// nothing and do not call onServerResponse.
static bool BeginChestAction(eChestServerAction action) {
    if (PlayerDataMediator::curChestServerAction != eChestServerAction::None) return false;
    PlayerDataMediator::curChestServerAction = action;
    if (ScreenOverlay::instance) ScreenOverlay::instance->ShowPurchasingClickShieldSoon();
    return true;
}

// The slot is free before ChestActionEnded runs, so whatever that call sets off can begin the next
// chest action.
static void EndChestAction(bool success) {
    if (ScreenOverlay::instance) ScreenOverlay::instance->ShowPurchasingClickShield(false);
    PlayerDataMediator::curChestServerAction = eChestServerAction::None;
    PlayerDataMediator::ChestActionEnded(success);
}
static void FailChestAction() { EndChestAction(false); }
static void FailChestPurchase() {
    FailChestAction();
    App::TellThatItFailed();
}

static void ShowRewards(const Ptr<RewardData>& reward, const Ptr<ChestInst>& chest) {
    Morvane::OnRewardReceived({Ptr<OpenChestData>::Make(reward, chest->chestDefId)},
                              eMainSelectionType::Home);
}

static void CompleteChestAction(ChestResponse&) { EndChestAction(true); }

// The caller hears first, while the slot is still taken, and hears of a refusal or a failed
// request as well. An answer without success ends the action with no rewards shown.
void PlayerDataMediator::OpenChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Open)) return;
    AskForAnswer<ChestRewardResponse>(
        "player/openChest", With<ChestOpenRequest>(chest->id),
        [chest, onServerResponse](ChestRewardResponse& answer) {
            SafeInvoke(onServerResponse);
            if (!answer.success) return FailChestAction();
            if (Morvane::instance) Morvane::instance->showRateUsWhenPossible = answer.showRateUs;
            ShowRewards(answer.rewardData, chest);
            EndChestAction(true);
        },
        [onServerResponse] {
            SafeInvoke(onServerResponse);
            FailChestAction();
        });
}

// Both pointers are taken by value, because the routine outlives the answer handler that starts
// it. The slot stays claimed until its last step.
static Routine ShowFinishedChestCR(Ptr<ChestInst> chest, Ptr<RewardData> reward) {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    // The screen is tested on every pass, since the routine pauses inside the loop. Without a home
    // screen it goes straight to the rewards.
    for (size_t i = 0; home && i < home->chestSlots.size(); ++i)
        if (home->chestSlots[i]->chest == chest)
            co_yield home->CollectChestSlotOfIndex(home->chestSlots[i]->currentSlotIndex);
    ShowRewards(reward, chest);
    EndChestAction(true);
}

void PlayerDataMediator::FinishProgressOnChest(const Ptr<ChestInst>& chest) {
    if (!BeginChestAction(eChestServerAction::FinishProgress)) return;
    Ask<FinishProgressOnChestResponse>(
        "player/finishChestProgress", With<FinishProgressOnChestRequest>(chest->id),
        [chest](auto& answer) {
            // Fills this chest object, say from 4 of 10 to 10 of 10, before the home screen
            // collects it.
            chest->progress = chest->goal;
            Routines::Start(ShowFinishedChestCR(chest, answer.rewardData), RoutineHost::instance.Get());
        },
        FailChestPurchase);
}

void PlayerDataMediator::UnlockChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Unlock)) return;
    Ask<ChestResponse>(
        "player/unlockChest", With<ChestRequest>(chest->id),
        [onServerResponse](auto&) {
            // The action ends before the caller hears, the reverse of OpenChest, so
            // onServerResponse may find the slot free.
            EndChestAction(true);
            SafeInvoke(onServerResponse);
        },
        [onServerResponse] {
            FailChestAction();
            SafeInvoke(onServerResponse);
        });
}

void PlayerDataMediator::RushChest(const Ptr<ChestInst>& chest) {
    if (!BeginChestAction(eChestServerAction::Rush)) return;
    Ask<ChestRewardResponse>(
        "player/rushChest", With<ChestRequest>(chest->id),
        [chest](auto& answer) {
            EndChestAction(true);
            ShowRewards(answer.rewardData, chest);
        },
        FailChestAction);
}

void PlayerDataMediator::AbandonExtraChests() {
    if (!BeginChestAction(eChestServerAction::Abandon)) return;
    Ask<ChestResponse>("player/abandonChest", Ptr<AuthenticatedServerRequest>::Make(), CompleteChestAction,
                       FailChestAction);
}

void PlayerDataMediator::OpenAllChests(Callback<const OpenAllChestsResponse&> callback) {
    // OpenAllChestsResponse brings rewards but no list of chests, so the account's list is emptied
    // here.
    Ask<OpenAllChestsResponse>("player/openAllChests", With<OpenAllChestsRequest>(), std::move(callback),
                               FailChestPurchase, [](auto&) { PlayerManager::SetChests({}); });
}
