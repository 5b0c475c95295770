/*
 * Scales its object to cover the screen, on enabling and again when the screen size changes.
 */
#include "engine/ui/UICover.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/UIRoot.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(UICover, Component)

void UICover::Place() {
    const auto widget = GetComponent<Widget>();
    if (!UIRoot::current || !widget) return;
    sizeSeen = UIRoot::current->ScreenSize();
    const Rect own = widget->LocalBox();
    // The larger ratio covers both sides, and 1 prevents shrinking: 1000 x 800 on a 1280 x 720
    // screen is scaled by 1.28.
    transform->SetLocalScale(Vec3(std::max({sizeSeen.x / own.width, sizeSeen.y / own.height, 1.0f})));
}

void UICover::Update() {
    if (UIRoot::current && UIRoot::current->ScreenSize() != sizeSeen) Place();
}
