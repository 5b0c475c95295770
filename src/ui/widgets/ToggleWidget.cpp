/*
 * Fades a widget's alpha with a routine and switches its colliders to match. A new Toggle stops
 * the running fade and goes on from the alpha reached so far.
 */
#include "ui/widgets/ToggleWidget.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Widget.hpp"

static void EnableColliders(const Ref<Widget>& widget, bool on) {
    SetAllEnabledTo(widget->object->GetComponentsInChildren<Collider2D>(true), on);
}

ToggleWidget::ToggleWidget(const Ref<Widget>& widget) : widget(widget) {
    EnableColliders(widget, false);
    widget->SetAlpha(0);
}

void ToggleWidget::Toggle(bool show, float seconds) {
    // shown is empty at first, so the first call passes whichever way it goes.
    if (shown == show) return;
    shown = show;
    RoutineHost::StopCR(fade);
    // Touches end before the fade out begins, but return only when a fade in is complete.
    if (!show) EnableColliders(widget, false);
    fade = RoutineHost::StartCR(KivCR::FadeCR(Ref<UIRect>(widget), widget->Alpha(), show ? 1 : 0, seconds, {},
                                              0, [widget = widget, show] {
                                                  if (show && widget) EnableColliders(widget, true);
                                              }));
}
