#pragma once
#include "ui/popups/PopupWindow.hpp"

// Asks for a rating in the system's store.
class PopupRateUs : public PopupWindow {
public:
    void OnCreated() override;

private:
    Ref<KivButton> RateButton_KivButton;
};
