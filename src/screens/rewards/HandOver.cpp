/*
 * Books a granted reward to the account and then presents it step by step in one coroutine. Items
 * are revealed or fly one after the other, then the caller's own step runs, and the chests come
 * last on their screen. The two list functions turn won chests into what that screen takes.
 */
#include "screens/rewards/HandOver.hpp"
#include "account/PlayerManager.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "hub/ClickShield.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

static Routine HandOverCR(Ptr<RewardData> reward, HandOverOptions options) {
    const ClickShield shield;   // the tap that ends a reveal would reach what lies below
    // Like the shield, these live in the coroutine's frame: they hold through all waits and end
    // only after onFinished.
    const BalancePause balances;
    const ToastPause toasts;
    // Booked before anything is shown, so the account doesn't depend on the presentation reaching
    // its end.
    PlayerManager::ProcessRewardData(*reward);
    for (const auto& item : reward->rewards) {
        // If fromEach is given, `from` is not used; where it returns none, the camera's place is
        // taken.
        const Ref<Transform> place = options.fromEach ? options.fromEach(*item) : options.from;
        const Ref<Transform> from = place ? place : KivUI::uiCameraT;
        // Chests have their turn below, from chestRewards.
        if (item->rewardType == eRewardType::Chest) continue;
        if (options.reveal && item->CanShowReveal()) {
            co_yield Rewards::ShowItemReveal(Vec2(from->Position()), item, options.showCardReveal);
        } else {
            co_yield Rewards::SpawnVisualRewards(*item, from, options.flight);
            if (options.flightSeconds > 0) co_yield Seconds{options.flightSeconds};
        }
    }
    if (ScreenMain::instance) ScreenMain::instance->RefreshNotifFlags();
    if (options.beforeChests) co_yield options.beforeChests();

    // The chest screen waits until no pip is left, and the coroutine then waits until that screen
    // is gone.
    if (!reward->chestRewards.empty()) {
        while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
        ScreenOverlay::instance->ShowRewards(SortChestRewards(reward->chestRewards), options.returnTab,
                                             nullptr, options.storeTab);
        while (KivUI::IsShowingUI<ScreenChestUnlock>()) co_yield NextFrame{};
    }
    SafeInvoke(options.onFinished);
}

// The coroutine takes the pointer by value, so the reward lives as long as it runs.
RoutineHandle HandOverRewards(const Ptr<RewardData>& reward, HandOverOptions options) {
    return GAME::RunCR(HandOverCR(reward, std::move(options)));
}

std::vector<Ptr<OpenChestData>> ChestsToOpen(const std::vector<Ptr<ChestRewardData>>& won) {
    std::vector<Ptr<OpenChestData>> chests;
    for (const auto& chest : won) chests.push_back(Ptr<OpenChestData>::Make(chest->rewardData, chest->defId));
    return chests;
}

std::vector<Ptr<OpenChestData>> SortChestRewards(const std::vector<Ptr<ChestRewardData>>& won) {
    auto chests = ChestsToOpen(won);
    // Sorts by rarity and then by id, which brings equal chests together: Epic, Common, Epic
    // becomes Common, Epic, Epic. A chest without a definition counts as Common.
    std::ranges::stable_sort(chests, {}, [](const auto& chest) {
        const auto def = KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId);
        return std::pair(def ? def->rarity : eRarityType::Common, chest->chestDefId);
    });
    return chests;
}
