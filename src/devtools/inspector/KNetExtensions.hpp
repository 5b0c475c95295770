#pragma once
#include "engine/scene/SceneObject.hpp"

// Console functions that every component or scene object offers. Nothing happens to none.
struct KNetExtensions final {
    KNetExtensions() = delete;
    static void Disable(Ref<Component> component);
    static void Enabled(Ref<Component> component);
    static void Show(Ref<SceneObject> object);
    static void Hide(Ref<SceneObject> object);
};
