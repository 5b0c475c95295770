#pragma once
#include "engine/core/Routine.hpp"
#include "screens/store/StoreTile.hpp"

struct RewardData;
struct SocialRewardDef;

// Base of the tiles that show a reward without a price: as a part of a bundle, or for following the game on a network.
class RewardTile : public StoreTile {
public:
    void SetAvailable(bool available);   // false: veiled, ticked off and deaf

protected:
    // Picture, amount and colours. Only a chest can be tapped, and tells what it may hold.
    void ShowGoods(const RewardInst& reward);
    // Over the goods; a tap follows. onComplete comes with every end of that request. False: it is followed already.
    bool OfferNetwork(const SocialRewardDef& network, std::function<void()> onComplete);
    static Ptr<RewardInst> PresentOf(const SocialRewardDef& network);
    virtual void PresentFollowReward(const Ptr<RewardData>& reward) = 0;

    Ref<Sprite> SocialIcon_Sprite;
    Ref<Transform> BGDisabled_Transform;

private:
    void Clicked() override;
    void EnableTaps(bool enable);
    void Follow(const SocialRewardDef& network, std::function<void()> onComplete);
    static Routine PresentCR(Ref<RewardTile> tile, Ptr<RewardData> reward, std::function<void()> onComplete);

    std::function<void()> onClick;
};
