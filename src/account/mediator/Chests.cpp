#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/UnseenRewards.hpp"
#include "account/records/ChestServiceRecords.hpp"
#include "app/Morvane.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Clock.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"

constexpr double ASK_AGAIN_SECONDS = 15;
static double askForMissedChestsAt = 0;

static bool BeginChestAction(eChestServerAction action) {
    if (PlayerDataMediator::curChestServerAction != eChestServerAction::None) return false;
    PlayerDataMediator::curChestServerAction = action;
    return true;
}

static void EndChestAction(bool success) {
    PlayerDataMediator::curChestServerAction = eChestServerAction::None;
    PlayerDataMediator::ChestActionEnded(success);
}
static void FailChestAction() { EndChestAction(false); }

static void ShowRewards(const Ptr<RewardData>& reward, const Ptr<ChestInst>& chest) {
    std::erase(PlayerManager::missedChests, chest);
    Morvane::OnRewardReceived({Ptr<OpenChestData>::Make(reward, chest->chestDefId)},
                              eMainSelectionType::Home);
}

static void CompleteWithChests(const ChestResponse& answer) {
    PlayerManager::SetChests(answer.chests);
    EndChestAction(true);
}

void PlayerDataMediator::OpenChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Open)) return;
    KivApiServer::SendRequest<ChestRewardResponse>(
        "player/openChest", With<ChestOpenRequest>({{{}, chest->id}}),
        [chest, onServerResponse](ChestRewardResponse& answer) {
            SafeInvoke(onServerResponse);
            if (!answer.success) return FailChestAction();
            PlayerManager::SetFtueStepFromServer(answer.newFtueStep);
            if (Morvane::instance) Morvane::instance->showRateUsWhenPossible = answer.showRateUs;
            PlayerManager::SetChests(answer.chests);
            ShowRewards(answer.rewardData, chest);
            EndChestAction(true);
        },
        [onServerResponse] {
            SafeInvoke(onServerResponse);
            FailChestAction();
        });
}

static Routine ShowFinishedChestCR(Ptr<ChestInst> chest, Ptr<RewardData> reward) {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    for (size_t i = 0; home && i < home->chestSlots.size(); ++i)
        if (home->chestSlots[i]->chest == chest)
            co_yield home->CollectChestSlotOfIndex(home->chestSlots[i]->currentSlotIndex);
    ShowRewards(reward, chest);
    EndChestAction(true);
}

void PlayerDataMediator::FinishProgressOnChest(const Ptr<ChestInst>& chest) {
    if (!BeginChestAction(eChestServerAction::FinishProgress)) return;
    Ask<FinishProgressOnChestResponse>(
        "player/finishChestProgress", With<FinishProgressOnChestRequest>({{{}, chest->id}}),
        [chest](auto& answer) {
            PlayerManager::SetChests(answer.chests);
            chest->progress = chest->goal;
            Routines::Start(ShowFinishedChestCR(chest, answer.rewardData), RoutineHost::instance.Get());
        },
        FailChestAction);
}

void PlayerDataMediator::UnlockChest(const Ptr<ChestInst>& chest, Callback<> onServerResponse) {
    if (!BeginChestAction(eChestServerAction::Unlock)) return;
    Ask<ChestResponse>(
        "player/unlockChest", With<ChestRequest>({{}, chest->id}),
        [onServerResponse](auto& answer) {
            CompleteWithChests(answer);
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
        "player/rushChest", With<ChestRequest>({{}, chest->id}),
        [chest](auto& answer) {
            PlayerManager::SetChests(answer.chests);
            EndChestAction(true);
            ShowRewards(answer.rewardData, chest);
        },
        FailChestAction);
}

void PlayerDataMediator::AbandonExtraChests() {
    if (!BeginChestAction(eChestServerAction::Abandon)) return;
    Ask<ChestResponse>("player/abandonChest", Ptr<AuthenticatedServerRequest>::Make(), CompleteWithChests,
                       FailChestAction);
}

void PlayerDataMediator::OpenAllChests(Callback<const OpenAllChestsResponse&> callback) {
    Ask<OpenAllChestsResponse>("player/openAllChests", With<OpenAllChestsRequest>({}),
                               HandOn(std::move(callback)), FailChestAction);
}

// One after the other, while the player goes on. What they held is shown together at Home.
static void TellMissedChests(const std::vector<Ptr<OpenChestData>>& told) {
    const auto end = [told] {
        const auto show = [told] { Morvane::OnRewardReceived(told, eMainSelectionType::Home); };
        if (!told.empty()) RoutineHost::RunWhen(ScreenMain::IsHomeFree, show);
    };
    if (PlayerManager::missedChests.empty()) return end();
    const Ptr<ChestInst> chest = PlayerManager::missedChests.front();
    KivApiServer::SendRequest<ChestRewardResponse>(
        "player/openChest", With<ChestOpenRequest>({{{}, chest->id}}),
        [chest, told](ChestRewardResponse& answer) {
            std::erase(PlayerManager::missedChests, chest);
            auto all = told;
            if (answer.success) {
                UnseenRewards::Add({answer.rewardData});
                all.push_back(Ptr<OpenChestData>::Make(answer.rewardData, chest->chestDefId));
            }
            TellMissedChests(all);
        },
        [end] {
            askForMissedChestsAt = Clock::time + ASK_AGAIN_SECONDS;
            end();
        });
}

void PlayerDataMediator::OpenMissedChests() {
    if (!PlayerManager::missedChests.empty() && Clock::time >= askForMissedChestsAt) TellMissedChests({});
}
