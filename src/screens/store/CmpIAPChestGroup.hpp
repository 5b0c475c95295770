#pragma once
#include "screens/store/StoreSection.hpp"

// Chests that are bought with coins or gems and opened at once.
class CmpIAPChestGroup : public StoreSection {
public:
    void Init() override;
};
