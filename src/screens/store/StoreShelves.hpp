#pragma once
#include "screens/store/StoreSection.hpp"

enum class eCurrencyType;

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

class CmpIAPChestGroup : public StoreSection {
public:
    void Init() override;
};

class CmpIAPCurrencyGroup : public StoreSection {
public:
    void Init() override;
    void ScrollToCurrency(eCurrencyType currencyType);
};

class CmpIAPSocialGroup : public StoreSection {
public:
    void Init() override;
};
