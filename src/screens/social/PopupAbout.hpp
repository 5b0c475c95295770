#pragma once
#include "ui/popups/PopupWindow.hpp"

// Who made the game, and whose free works are in it.
class PopupAbout : public PopupWindow {
public:
    Routine TransInCR() override;
};
