#include "ui/effects/UISetDepth.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(UISetDepth, Component, Value, Increment)

void UISetDepth::Execute() { SetDepthRecursive(object, Value, Increment); }

void UISetDepth::SetDepthRecursive(const Ref<SceneObject>& object, int value, bool increment) {
    for (const auto& widget : object->GetComponentsInChildren<Widget>(true))
        widget->SetDepth(increment ? widget->Depth() + value : value);
}
