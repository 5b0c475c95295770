#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "screens/store/StoreTile.hpp"

class CmpRewardIcon;
class Grid;
class KivLabel;
class VipBundleDef;

// A milestone of the club with up to three presents: on its way, ready to be collected, or collected.
class CmpIAPVIP : public StoreTile {
public:
    void SetContent(const Ptr<VipBundleDef>& milestone);   // at the points that this device has seen
    void Refresh() { SetContent(def); }
    bool IsInProgress() const { return !collected && !canCollect; }
    // Counts to the player's points, and bursts open if that is enough. A tile that is refilled meanwhile stops.
    void FillUp(float fillTime, std::function<void()> onFinished);
    void Destroy() override;

private:
    void SetTypeSpecificVisual(const RewardInst& mainReward);
    void ShowRewardIcons();
    void ShowProgress(int shards);
    Routine FillEffectCR(float fillTime, std::function<void()> onFinished);
    void BurstOpen();
    void Clicked() override { CollectClicked(); }
    void CollectClicked();
    static Ref<Transform> FlashIcon(const Ref<CmpIAPVIP>& tile, int place);
    static Routine TickOffCR(Ref<CmpIAPVIP> tile, bool hasChest);

    Ref<Transform> ProgressContainer_Transform, MainItemContainer_Transform;
    Ref<Sprite> ProgressFill_Sprite;
    Ref<KivLabel> ProgressLabel_KivLabel;
    Ref<Grid> SecondaryItemGrid_Grid;
    Ptr<VipBundleDef> def;
    std::vector<Ref<CmpRewardIcon>> rewardIcons;   // the main one first
    RoutineHandle fillCR;
    int playerShards = 0;   // as shown
    bool collected = false, canCollect = false;
};
