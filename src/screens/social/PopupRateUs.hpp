#pragma once
#include "ui/popups/PopupWindow.hpp"

// Asks for a rating in the system's store.
class PopupRateUs : public PopupWindow {
public:
    void OnCreated() override;
    void OnClosed() override { PopupWindow::RestoreOverlay(); }

protected:
    void RestoreOverlay() override {}   // not before it has faded

private:
    Ref<KivButton> RateButton_KivButton;
};
