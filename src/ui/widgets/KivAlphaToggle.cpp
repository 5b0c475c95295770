/*
 * Moves the alpha a step towards 1 or 0 with each call of SetActiveState. Init must come first, as
 * it collects the colliders that are switched later.
 */
#include "ui/widgets/KivAlphaToggle.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/UIRect.hpp"
#include "ui/WidgetExtensions.hpp"

void KivAlphaToggle::Init() {
    colliders = rect->object->GetComponentsInChildren<Collider2D>();
    SwitchColliders(false);
}

void KivAlphaToggle::SetActiveState(bool enabled) {
    // Colliders change at the start of a fade, in either direction, and not again in each frame.
    if (enabled != collidersActive) SwitchColliders(enabled);
    rect->SetAlpha(WidgetExtensions::SmoothTo(rect->Alpha(), enabled ? 1 : 0, currentAlphaV, smoothingTime));
}

void KivAlphaToggle::SwitchColliders(bool on) {
    collidersActive = on;
    for (const auto& collider : colliders) SetActiveTo(collider, on);
}
