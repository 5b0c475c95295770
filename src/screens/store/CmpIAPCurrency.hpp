#pragma once
#include "engine/core/Ptr.hpp"
#include "screens/store/RewardTile.hpp"

// One reward of a bundle, 120 by 180 units; or, a little larger, the reward for following a network.
class CmpIAPCurrency : public RewardTile {
public:
    static constexpr float REWARD_SCALE = 0.8f, SOCIAL_SCALE = 0.9f;

    static Ref<CmpIAPCurrency> Spawn(const Ref<Transform>& parent);
    void SetContentForRewardInst(const Ptr<RewardInst>& reward, bool suppressNames);
    // False: the network is followed already.
    bool SetContentForSocialRewardInst(const SocialRewardDef& rewardDef, std::function<void()> onComplete);

private:
    void PresentFollowReward(const Ptr<RewardData>& reward) override;

    Ref<Label> OldReward_Label;
};
