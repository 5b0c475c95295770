/*
 * Hands opened chests to the chest screen or, when that screen cannot come up, processes their
 * rewards at once, and gives other code the transforms of a few overlay buttons.
 */
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "app/Morvane.hpp"
#include "core/CallbackExtensions.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

void ScreenOverlay::ShowRewards(std::vector<Ptr<OpenChestData>> data, eMainSelectionType mainScreenTab,
                                std::function<void()> completeCallback, eStoreTabType storeTab) {
    // An answer may come while other chests are opened, or a battle has begun: it is not lost.
    if (data.empty() || KivUI::IsShowingUI<ScreenChestUnlock>() || Morvane::instance->InBattle()) {
        // The rewards are processed here without a screen, and the callback runs before the method
        // returns. With empty data only the callback runs.
        for (const auto& chest : data) PlayerManager::ProcessRewardData(*chest->rewardData);
        return SafeInvoke(completeCallback);
    }
    KivUI::Show<ScreenChestUnlock>(
        ScreenChestUnlockContent{std::move(data), mainScreenTab, storeTab, std::move(completeCallback)},
        {.clearStack = true});
}

// Two icons serve all currencies: whatever is not HardCurrency gets the soft one.
Ref<Transform> ScreenOverlay::CurrencyIcon(eCurrencyType currency) const {
    return (currency == eCurrencyType::HardCurrency ? hardCurIcon_KivButton : softCurIcon_KivButton)
        ->transform;
}

Ref<Transform> ScreenOverlay::BackButton() const { return backButton_KivButton->transform; }
