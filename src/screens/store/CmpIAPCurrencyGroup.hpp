#pragma once
#include "screens/store/StoreSection.hpp"

enum class eCurrencyType;

// Packs of gems for money, and behind them packs of coins for gems.
class CmpIAPCurrencyGroup : public StoreSection {
public:
    void Init() override;
    void ScrollToCurrency(eCurrencyType currencyType);
};
