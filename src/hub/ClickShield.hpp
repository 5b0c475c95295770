#pragma once
#include "engine/core/Object.hpp"

class ScreenOverlay;

// Holds the overlay's counted shield up for as long as it lives: in a flow, also when that is stopped or fails.
class ClickShield {
public:
    ClickShield();
    ~ClickShield();
    ClickShield(const ClickShield&) = delete;
    ClickShield& operator=(const ClickShield&) = delete;

private:
    Ref<ScreenOverlay> overlay;
};
