#pragma once
#include "screens/store/StoreSection.hpp"

// The sections that are one row of tiles and no more. Each has a source file, which holds its tile, too.

class CmpIAPDailyGroup : public StoreSection {
public:
    void Init() override;
    static bool HasFreeItemToCollect();   // in a place that is open
};

class CmpIAPSkinGroup : public StoreSection {
public:
    void Init() override;
};
