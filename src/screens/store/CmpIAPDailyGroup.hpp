#pragma once
#include "screens/store/StoreSection.hpp"

// The day's stock: a row of slots that the server fills, and that open with the player's arena.
class CmpIAPDailyGroup : public StoreSection {
public:
    static bool HasFreeItemToCollect();   // in a slot that is open

    void Init() override;
    void Tick(float /*dt*/) override { CountToNewStock(); }
};
