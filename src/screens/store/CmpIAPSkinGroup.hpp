#pragma once
#include "screens/store/StoreSection.hpp"

// The outfits that are on sale today.
class CmpIAPSkinGroup : public StoreSection {
public:
    void Init() override;
    void Tick(float /*dt*/) override { CountToNewStock(); }
};
