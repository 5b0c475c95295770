#include "tutorial/Pointing.hpp"
#include "app/PopupChain.hpp"
#include "engine/query/Collider2D.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivButton.hpp"

KeepWaiting UntilOverlayRests() {
    return {[] { return ScreenOverlay::instance->inScreenTransition; }};
}

Vec3 OnOverlay(Vec3 pointOfInterface) {
    return {Vec2(ScreenOverlay::instance->transform->ToLocal(pointOfInterface)), 0};
}

Routine PointAtCR(Ref<KivButton> button) {
    return ScreenOverlay::instance->WaitForAreaTapCR(OnOverlay(button->transform->Position()),
                                                     Vec2(button->boxCollider->size), button);
}

Routine PointAndPressCR(Ref<KivButton> button) {
    co_yield PointAtCR(button);
    co_yield UntilCalm();   // buttons refuse while something slides
    if (button) button->RunButtonCode();
}

Routine TutorialManager::PressPlayCR(bool doIt) {
    if (doIt) co_yield PointAndPressCR(InnerScreenHome::instance->PlayButton_KivButton);
}
