#pragma once
#include "engine/scene/SceneObject.hpp"

// Finds objects the way a person would name them: by name, by the end of their path ("CmpChestSlot/Button"), and
// with "#2" the second one in reading order.
struct SceneSearch {
    // One that can be seen: active, and in the interface also on the screen and hardly transparent.
    static Ref<SceneObject> FindVisible(const std::string& name);
    static bool IsOnInterface(const SceneObject& object);
    static Bounds BoundsOf(const SceneObject& object);         // in the world: what can be touched, or seen
    static Vec2 PixelAt(const SceneObject& object);            // where its middle is seen
    static bool IsReachedByTouch(const SceneObject& object);   // or something below it, at its middle
};
