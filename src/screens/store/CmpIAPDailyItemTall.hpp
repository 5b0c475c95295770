#pragma once
#include "engine/core/Ptr.hpp"
#include "screens/store/StoreTile.hpp"

struct PlayerDailyStoreItem;

// One slot of the day's stock. A tap buys it: at once when it is free, else after a question.
class CmpIAPDailyItemTall : public StoreTile {
public:
    static bool IsFreeToTake(const PlayerDailyStoreItem& item, int slot);

    void SetContent(const Ptr<PlayerDailyStoreItem>& shown, int index);

private:
    void OnFirstSpawn() override;
    void ShowLocked();
    void SetItemDetails();
    void ClickEffect();
    void Clicked() override;
    void PrePurchaseCostCheck();

    Ref<Label> LockedLabel_Label;
    Ref<Transform> freeNotif_Transform;
    Ptr<PlayerDailyStoreItem> item;
    int _index = 0;
    bool locked = false;
};
