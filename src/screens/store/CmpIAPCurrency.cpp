/*
 * Shows a single reward as a small tile, either within a bundle or as the present for following a
 * network. The social form is the bundle form with its amount text and scale replaced, plus a
 * callback that refreshes the store once the network is done.
 */
#include "screens/store/CmpIAPCurrency.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/RewardedAdsConfig.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/InnerScreenStore.hpp"

KV_RECORD(CmpIAPCurrency, RewardTile, OldReward_Label)

Ref<CmpIAPCurrency> CmpIAPCurrency::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpIAPCurrency>(parent);
}

void CmpIAPCurrency::SetContentForRewardInst(const Ptr<RewardInst>& reward, bool suppressNames) {
    ShowGoods(*reward);
    SetActiveTo(OldReward_Label, reward->oldAmount > 0);
    OldReward_Label->SetText(ToCommaString(reward->oldAmount));
    // When names are suppressed the label isn't cleared and keeps the text it had.
    if (!suppressNames) Name_Label->SetText(RewardLook::Of(*reward).name);
    SetScale(transform, REWARD_SCALE);
}

bool CmpIAPCurrency::SetContentForSocialRewardInst(const SocialRewardDef& rewardDef,
                                                   std::function<void()> onComplete) {
    const auto reward = PresentOf(rewardDef);
    // Has to go first, since it sets the scale to 0.8, which the social form then raises to 0.9.
    SetContentForRewardInst(reward, true);
    QuantityLabel_Label->SetText(RewardLook::Of(*reward).amountText);   // an emote says what it is
    SetScale(transform, SOCIAL_SCALE);
    return OfferNetwork(rewardDef, [onComplete] {
        // The completion can come after the store has closed, so the screen is tested.
        if (InnerScreenStore::instance) InnerScreenStore::instance->ShowAnew();
        SafeInvoke(onComplete);
    });
}

void CmpIAPCurrency::PresentFollowReward(const Ptr<RewardData>& reward) {
    HandOverRewards(reward, {.from = transform,
                             .reveal = false,
                             .returnTab = eMainSelectionType::Store,
                             .storeTab = eStoreTabType::Social});
    Flash();
}
