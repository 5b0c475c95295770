/*
 * Highlights, or measures the box around, the widgets found from a root object downwards.
 */
#include "ui/Flash.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/WidgetEffects.hpp"

void FlashAll(const Ref<Transform>& root, const UIHighlightArgs& highlight) {
    for (const auto& widget : root->object->GetComponentsInChildren<Widget>())
        WidgetEffects::Highlight(widget, highlight);
}

void FlashAll(const Ref<Transform>& root) { FlashAll(root, WidgetEffects::ClickHighlightArgs); }

Bounds WorldBoundsOf(const Ref<Transform>& root) {
    const auto widgets = root->object->GetComponentsInChildren<Widget>();
    // Starting from the first widget's box keeps the root's position out of the result; only
    // without widgets is that position used, with no size.
    Bounds all = widgets.empty() ? Bounds{root->Position(), Vec3(0)} : widgets.front()->WorldBounds();
    for (const auto& widget : widgets) all.Encapsulate(widget->WorldBounds());
    return all;
}
