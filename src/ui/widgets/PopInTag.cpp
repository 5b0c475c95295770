/*
 * Shows an object and scales it from nothing to full size with an overshoot. PopIn and Hide both
 * stop a running pop first, so an earlier one cannot go on changing the scale.
 */
#include "ui/widgets/PopInTag.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(PopInTag, Component)

constexpr float POP_SECONDS = 0.25f;

void PopInTag::PopIn(float delay) {
    RoutineHost::StopCR(popping);
    SetActiveTo(object, true);
    popping = RoutineHost::StartCR(
        KivCR::Scale(transform, Vec3(0), Vec3(1), POP_SECONDS, KivUI::curves().hugeOverShoot, false, delay));
}

void PopInTag::Hide() {
    RoutineHost::StopCR(popping);
    SetActiveTo(object, false);
}
