#pragma once
#include "engine/scene/Component.hpp"

// Gives every widget on this object and below a depth, or raises all of them by it: for parts that a template takes
// from elsewhere.
class UISetDepth : public Component {
public:
    int Value = 1;
    bool Increment = false;

    void Execute();
    static void SetDepthRecursive(const Ref<SceneObject>& object, int value, bool increment);

    void OnCreated() override { Execute(); }
};
