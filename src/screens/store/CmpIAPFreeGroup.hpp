#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"

class ChestDef;
class CmpAdReward;
class CmpFreeItem;
class CmpSpinner;
class CountdownLabel;
class KivButton;
class Label;
class RaritySparkles;
class Sprite;
struct AdDataResponse;
struct RewardData;

// Videos that pay a ladder of rewards and fill a chest, beside a row of items of which the first is free in time.
// The server has all the rules.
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
    void SetWaiting(bool waiting, const Ref<CmpSpinner>& withSpinner);

    void FillChestProgress(bool playFillEffect);
    void OnChestFillLabelChange();
    void FinishedFillingChestProg();
    Routine AutoCollectChestCR();
    void FlashAndPopChest();
    void ClickedChestIcon();
    void ClickedCollect();

    // CmpIAPFreeGroupItems.cpp
    void SetCurrentFreeItems();
    void RefillFreeItems();
    void TickFreeItems();
    void OnClickFreeItem(CmpFreeItem& cmp);
    void ClickedCollectFreeItem();
    Routine FreeItemJuiceCR(Ptr<RewardData> rewarded);
    Routine SlideFreeItemsCR();

    Ref<Transform> AdContainer_Transform, FreeItemContainer_Transform, SpinnerContainer_Transform,
        FreeItemSpinner_Transform, NoAdsAvailable_Transform, ProgressiveContainer_Transform,
        FreeItemSubtitle_Transform;
    Ref<Grid> Ladder_Grid, FreeItemGrid_Grid;
    Ref<KivButton> WatchButton_KivButton, ChestIcon_KivButton;
    Ref<Sprite> ChestIcon_Sprite, ProgressiveFill_Sprite;
    Ref<Label> ProgressLabel_Label;
    Ref<CountdownLabel> WaitLabel_CountdownLabel;
    Ref<RaritySparkles> ChestSparkles_RaritySparkles;
    Ref<CmpSpinner> spinner, spinnerFreeItem;

    std::vector<Ref<CmpAdReward>> cmps;
    int currentRewardSpawnIndex = 0;   // of the tile that has paid last
    Ptr<ChestDef> goalChest;
    float currentProgress = 0;   // videos that the chest's bar has counted
    RoutineHandle currentFillCR;
    int64_t nextRefetchUnix = 0;
    bool canWatchAd = true, waitingOnRequest = false;

    std::vector<Ref<CmpFreeItem>> freeItemCmps;   // from left to right
    Ref<CmpFreeItem> hiddenFreeItemCmp;           // the next to come in from the right
    std::vector<Vec2> freeItemFinalPositions;
    bool inFreeItemJuice = false;
};
