#pragma once
#include "engine/core/Routine.hpp"
#include "screens/store/StoreSection.hpp"
#include <cstdint>

// The offers that run now, the one that ends first in front.
class CmpIAPFeaturedGroup : public StoreSection {
public:
    void Init() override;
    void Tick(float dt) override;

private:
    int64_t firstEndUnix = 0;
};

Routine CheckForNewOffersCR();   // announces those that have begun for this player alone
