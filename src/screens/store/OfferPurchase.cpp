/*
 * Buys a value bundle through the platform's store, passes chests from the first reward to the
 * overlay for opening, and has the store page shown anew after a success.
 */
#include "screens/store/OfferPurchase.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/store/InnerScreenStore.hpp"

std::string SavingText(int percent) {
    return TextWith("ui_bundle_component_savings", "{PERCENT}", std::to_string(percent));
}

// Looks at the first reward alone, so chests in a later one do not count; an empty list is ruled
// out before front() is called.
bool BringsChests(const std::vector<Ptr<RewardData>>& bought) {
    return !bought.empty() && !bought.front()->chestRewards.empty();
}

void IAPValueBundleDef::MakePurchase(int scheduleType, int scheduleId, std::function<void()> failed,
                                     std::function<void()> postChestRewards) const {
    // Holds its own copy of postChestRewards, since the platform may answer after this method has
    // returned.
    const auto present = [postChestRewards](const std::vector<Ptr<RewardData>>& bought) {
        if (BringsChests(bought))
            ScreenOverlay::instance->ShowRewards(ChestsToOpen(bought.front()->chestRewards),
                                                 ScreenMain::instance->selected, postChestRewards,
                                                 eStoreTabType::Featured);
        // Needed without chests too: the purchase may have used up the offer, and ShowAnew then
        // rearranges the tabs.
        InnerScreenStore::instance->ShowAnew();
    };
    KivIAPPlatform::PurchaseProduct(identifier, {.scheduleType = scheduleType,
                                                 .scheduleId = scheduleId,
                                                 .onSuccess = present,
                                                 .onFailed = std::move(failed)});
}
