#include "hub/UIInnerScreen.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "hub/ScreenMain.hpp"

KV_ENUM(eMainSelectionType, None, Events, Team, Home, Store, Social, COUNT)
KV_RECORD(UIInnerScreen, BaseRefs, useDim, dimColorTop, dimColorBottom)

constexpr float OUTER_EDGE =
    0.98f;   // of a page: touching the screen with less than the rest counts as outside

void UIInnerScreen::Awake() {
    if (!std::exchange(isAwoken, true)) OnAwake();
}

void UIInnerScreen::SetVisibility() {
    const auto& hub = ScreenMain::instance;
    const Vec2 size = hub->PageWorldSize() * OUTER_EDGE;
    const bool visible = hub->IsVisible({transform->Position(), {size / 2.0f, 0}});
    if (initialized && (visible || !(hub->selectedInnerScreen.Get() == this))) SetActiveTo(object, visible);
}

void UIInnerScreen::CenteringTo() {
    inTransition = true;
    if (useDim)
        ScreenMain::instance->FadeInDim(dimColorTop, dimColorBottom);
    else
        ScreenMain::instance->FadeOutDim();
}

void UIInnerScreen::OnCentered() {
    inTransition = false;
    if (const auto call = std::exchange(onCentered, nullptr)) call();
}
