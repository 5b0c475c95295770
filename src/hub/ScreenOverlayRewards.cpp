#include "account/PlayerManager.hpp"
#include "account/UnseenRewards.hpp"
#include "app/Morvane.hpp"
#include "core/CallbackExtensions.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

void ScreenOverlay::ShowRewards(std::vector<Ptr<OpenChestData>> data, eMainSelectionType mainScreenTab,
                                std::function<void()> completeCallback, eStoreTabType storeTab) {
    std::vector<Ptr<RewardData>> contents;
    for (const auto& chest : data) contents.push_back(chest->rewardData);
    // An answer may come while other chests are opened, or a battle has begun: it is not lost.
    if (data.empty() || KivUI::IsShowingUI<ScreenChestUnlock>() || Morvane::instance->InBattle()) {
        PlayerManager::ProcessRewardData(contents);
        return SafeInvoke(completeCallback);
    }
    UnseenRewards::Add(contents);
    KivUI::Show<ScreenChestUnlock>(
        ScreenChestUnlockContent{std::move(data), mainScreenTab, storeTab, std::move(completeCallback)},
        {.clearStack = true});
}

Ref<Transform> ScreenOverlay::CurrencyIcon(eCurrencyType currency) const {
    return (currency == eCurrencyType::HardCurrency ? hardCurIcon_KivButton : softCurIcon_KivButton)
        ->transform;
}

Ref<Transform> ScreenOverlay::BackButton() const { return backButton_KivButton->transform; }
