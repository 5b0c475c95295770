#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"

class ChestDef;
class CmpAdReward;
class CmpSpinner;
class CountdownLabel;
class FreeItemRow;
class KivButton;
class Label;
class RaritySparkles;
class Sprite;
struct AdDataResponse;

// Videos that pay a ladder of rewards and fill a chest, beside a row of free items. The server has all the rules.
class CmpIAPFreeGroup : public StoreSection {
public:
    void Init() override;
    void Tick(float dt) override;

private:
    void OnFirstSpawn() override;

    void TickAds();
    void ShowWatchButton(bool show);
    void SetCurrentData(bool showGather);
    void TryWatchAd();
    void WatchedAd();
    void PayStep(const AdDataResponse& answer);
    void FetchCurrentAdData();

    void FillChestProgress(bool playFillEffect);
    void OnChestFillLabelChange();
    void OpenFullChest();
    Routine OpenChestCR();
    void FlashAndPopChest();
    void ClickedChestIcon();
    void CollectChest();

    Ref<Transform> AdContainer_Transform, SpinnerContainer_Transform, NoAdsAvailable_Transform,
        ProgressiveContainer_Transform;
    Ref<Grid> Ladder_Grid;
    Ref<KivButton> WatchButton_KivButton, ChestIcon_KivButton;
    Ref<Sprite> ChestIcon_Sprite, ProgressiveFill_Sprite;
    Ref<Label> ProgressLabel_Label;
    Ref<CountdownLabel> WaitLabel_CountdownLabel;
    Ref<RaritySparkles> ChestSparkles_RaritySparkles;
    Ref<FreeItemRow> FreeItemContainer_FreeItemRow;
    Ref<CmpSpinner> spinner;   // during a video, and while the server is asked

    std::vector<Ref<CmpAdReward>> cmps;
    int currentRewardSpawnIndex = 0;   // of the tile that has paid last
    Ptr<ChestDef> goalChest;
    float currentProgress = 0;   // videos that the chest's bar has counted
    RoutineHandle currentFillCR, openingCR;
    int64_t nextRefetchUnix = 0;
};
