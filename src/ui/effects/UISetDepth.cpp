/*
 * Passes the component's Value and Increment to the shared recursive helper, starting at its own
 * object. With Increment set, running Execute again raises the depths again.
 */
#include "ui/effects/UISetDepth.hpp"
#include "core/Attributes.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(UISetDepth, Component, Value, Increment)
KV_MEMBERS(UISetDepth, Method("Execute", &UISetDepth::Execute, ShowAttribute()))

void UISetDepth::Execute() { SetDepthRecursive(object, Value, Increment); }

void UISetDepth::SetDepthRecursive(const Ref<SceneObject>& object, int value, bool increment) {
    KivUtils::SetDepthRecursive(object, value, increment);
}
