#pragma once
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"

// The club: presents for those who have spent much. Its bars stand where this device saw them last, and count up once.
class CmpIAPVipGroup : public StoreSection {
public:
    bool ignoreInitSort = false;

    void Init() override;
    void OnCentered() override;

private:
    Routine FillUpCR();
};
