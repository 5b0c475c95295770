/*
 * Points the tutorial hand at a button by following its position on the overlay, and can run the
 * button's code after the tap, once popups are closed and the interface is calm.
 */
#include "tutorial/Pointing.hpp"
#include "engine/query/Collider2D.hpp"
#include "hub/PopupChain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivButton.hpp"

Vec3 OnOverlay(Vec3 pointOfInterface) {
    return {Vec2(ScreenOverlay::instance->transform->ToLocal(pointOfInterface)), 0};
}

Routine PointAtCR(Ref<KivButton> button, Vec2 area) {
    // The closure keeps the last position, so the hand stays put if the button goes away while it
    // is pointed at.
    const auto place = [button, last = Vec3(0)]() mutable {
        return last = button ? OnOverlay(button->transform->Position()) : last;
    };
    return ScreenOverlay::instance->WaitForAreaTapCR(place, area, button);
}

Routine PointAtCR(Ref<KivButton> button) { return PointAtCR(button, button->boxCollider->size); }

Routine PointAndPressCR(Ref<KivButton> button) {
    co_yield PointAtCR(button);
    // Buttons refuse while something slides, and below the options, which a quick second tap may have opened.
    co_yield KivUI::WaitUntilPopupsAreClosed();
    co_yield UntilCalm();
    // The button may have gone during the waits above.
    if (button) button->RunButtonCode();
}

Routine TutorialManager::PressPlayCR(bool doIt) {
    if (doIt) co_yield PointAndPressCR(InnerScreenHome::instance->PlayButton_KivButton);
}
