#include "screens/rewards/HandOver.hpp"
#include "account/PlayerManager.hpp"
#include "account/UnseenRewards.hpp"
#include "app/Morvane.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/CmpUnlockedItem.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

static void RememberCardCounts(const RewardData& reward) {
    for (const auto& item : reward.rewards) {
        if (item->rewardType != eRewardType::Card) continue;
        const auto owned = PlayerManager::cards.GetInst(item->defId);
        CmpUnlockedItem::cachedCardCounts[item->defId] = owned ? owned->progress : 0;
    }
}

static Routine HandOverCR(Ptr<RewardData> reward, HandOverOptions options) {
    const Ref<Transform> from = options.from ? options.from : KivUI::uiCameraT;
    const Vec2 point(from->Position());
    RewardData flown;
    std::vector<Ptr<RewardInst>> revealed;
    for (const auto& item : reward->rewards) {
        if (options.reveal && item->CanShowReveal())
            revealed.push_back(item);
        else if (item->rewardType != eRewardType::Chest)
            flown.rewards.push_back(item);
    }

    const bool appliesFirst = options.order == eHandOverOrder::ApplyThenShow;
    if (flown.GetRewardOfType(eRewardType::SoftCurrency) || flown.GetRewardOfType(eRewardType::HardCurrency))
        ScreenOverlay::instance->pauseCurrencyUpdates = true;   // until the first pip lands
    if (appliesFirst) {
        RememberCardCounts(*reward);
        PlayerManager::ProcessRewardData(*reward);
    } else {
        UnseenRewards::Add({reward});
    }
    for (const auto& item : revealed) co_yield Morvane::ShowItemReveal(point, item, options.showCardReveal);
    if (appliesFirst)
        CmpUnlockedItem::cachedCardCounts.clear();
    else
        PlayerManager::ProcessRewardData(*reward);
    const RoutineHandle flights =
        Morvane::SpawnVisualRewards(flown, from ? from : KivUI::uiCameraT, options.flight);
    co_yield flights;
    if (ScreenMain::instance) ScreenMain::instance->RefreshNotifFlags();

    if (!reward->chestRewards.empty()) {
        while (!flown.rewards.empty() && !CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
        ScreenOverlay::instance->ShowRewards(ChestsToOpen(reward->chestRewards), options.returnTab, nullptr,
                                             options.storeTab);
        while (KivUI::IsShowingUI<ScreenChestUnlock>()) co_yield NextFrame{};
    }
    SafeInvoke(options.onFinished);
}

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
    std::ranges::stable_sort(chests, {}, [](const auto& chest) {
        const auto def = KivDefinition::LookupDefinition<ChestDef>(chest->chestDefId);
        return std::pair(def ? def->rarity : eRarityType::Common, chest->chestDefId);
    });
    return chests;
}
