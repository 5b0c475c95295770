/*
 * Wires the popup's button so that a tap opens the rating link and then closes the popup.
 */
#include "screens/social/PopupRateUs.hpp"
#include "engine/core/Record.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupRateUs, PopupWindow, RateButton_KivButton)

void PopupRateUs::OnCreated() {
    RateButton_KivButton->clickCallback = [this] {
        KivPlatform::Instance().OpenRateUsLink();
        Close();
    };
}
