#pragma once
#include "screens/store/StoreSection.hpp"

// A present for following the game on each network. Those that are followed keep their tiles, ticked off.
class CmpIAPSocialGroup : public StoreSection {
public:
    void Init() override;
};
