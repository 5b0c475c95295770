#pragma once
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"

// The club: presents for those who have spent much. Its bars stand where this device saw them last, and count up once.
class CmpIAPVipGroup : public StoreSection {
public:
    bool ignoreInitSort = false;   // the next Init leaves the tiles in their places

    void Init() override;
    void OnCentered() override;

private:
    Routine FillUpCR();
    void TryShowingTip();
};
