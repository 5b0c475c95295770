#pragma once
#include "ui/popups/PopupWindow.hpp"

class KivButton;

// Asks for consent to the privacy policy and the terms. Loading goes on once it is given.
class PopupGDPR : public PopupWindow {
public:
    void OnCreated() override;
    Routine TransOutCR() override;

    Ref<KivButton> acceptButton_KivButton, termsButton_KivButton, policyButton_KivButton;
};
