/*
 * Lists the rewards for following social networks, one tile for each entry in the shop
 * definitions. A tile shows its goods and a follow label, then leaves the offer itself to
 * RewardTile's OfferNetwork.
 */
#include "screens/store/CmpIAPSocialGroup.hpp"
#include "account/records/RewardRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/store/RewardTile.hpp"

// One network, and what following it brings.
class CmpIAPSocial : public RewardTile {
public:
    bool SetContent(const SocialRewardDef& rewardDef, std::function<void()> onComplete);   // still to follow
    // Shows the goods alone, without the follow label or an offer; SetContent builds on it.
    void SetContentForRewardInst(const RewardInst& reward);

private:
    void PresentFollowReward(const Ptr<RewardData>& reward) override;
};

KV_RECORD(CmpIAPSocial, RewardTile)
KV_RECORD(CmpIAPSocialGroup, StoreSection)

bool CmpIAPSocial::SetContent(const SocialRewardDef& rewardDef, std::function<void()> onComplete) {
    SetContentForRewardInst(*PresentOf(rewardDef));
    ShowAction("ui_store_follow");
    return OfferNetwork(rewardDef, std::move(onComplete));
}

// What is not counted has the name of its kind in the amount's place.
void CmpIAPSocial::SetContentForRewardInst(const RewardInst& reward) {
    ShowGoods(reward);
    QuantityLabel_Label->SetText(RewardLook::Of(reward).amountText);
}

void CmpIAPSocial::PresentFollowReward(const Ptr<RewardData>& reward) {
    // The goods set out from this tile's icon, and the store's social tab is named as the place to
    // return to. The tile may be gone when the handover ends, so it is tested before it flashes.
    HandOverRewards(reward, {.from = Icon_Sprite->transform,
                             .returnTab = eMainSelectionType::Store,
                             .storeTab = eStoreTabType::Social,
                             .onFinished = [self = Ref(this)] {
                                 if (self) self->Flash();
                             }});
}

void CmpIAPSocialGroup::Init() {
    // The group passes no completion callback and ignores the result, so a tile stays in the row
    // whatever OfferNetwork returns.
    for (const SocialRewardDef& network : DefManager::shopDefsFile->socialMediaRewards)
        NextTile<CmpIAPSocial>().SetContent(network, nullptr);
    LayOut();
}
