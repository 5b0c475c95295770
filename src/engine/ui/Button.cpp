/*
 * Tints the target widget for the button's state, looking up one on the same object when none is
 * set.
 */
#include "engine/ui/Button.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(Button, Component, target, normal, pressed, disabled)

void Button::Show(Color color) {
    if (!target) target = GetComponent<Widget>();
    if (target) target->SetColor({color.r, color.g, color.b, target->Alpha()});   // fades are not ours
}
