#pragma once
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"

class CmpAdReward;
class CmpFreeItem;
class CountingBar;
class KivButton;
class Label;
class Sprite;
struct RewardData;

// Videos that pay a ladder of rewards and fill a chest, beside a row of items of which the first is free in time.
class CmpIAPFreeGroup : public StoreSection {
public:
    void Init() override;
    void Tick(float dt) override;

private:
    void OnFirstSpawn() override;
    void SetCurrentData();
    void TryWatchAd();
    void WatchedAd();
    void FetchCurrentAdData();
    void FinishedFillingChestProg();
    void ClickedCollect();
    void SetCurrentFreeItems();
    void OnClickFreeItem(size_t place);
    Routine FreeItemJuiceCR(Ptr<RewardData> rewarded);

    Ref<Grid> Ladder_Grid, FreeItemGrid_Grid;
    Ref<KivButton> WatchButton_KivButton, ChestIcon_KivButton;
    Ref<Sprite> ChestIcon_Sprite;
    Ref<CountdownLabel> WaitLabel_CountdownLabel;
    Ref<CountingBar> ChestProgress_CountingBar;
    std::vector<Ref<CmpAdReward>> cmps;
    std::vector<Ref<CmpFreeItem>> freeItemCmps;
    int firstShownStep = 0;
    float untilRefetch = 0;   // seconds
    bool canWatchAd = true, waitingOnRequest = false, inFreeItemJuice = false, showsFreeItemReady = false;
};
