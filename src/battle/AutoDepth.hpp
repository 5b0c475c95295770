#pragma once
#include "engine/scene/Component.hpp"

class Renderer;
class SortingGroup;

// What stands nearer to the viewer is drawn later. An object's depth comes from its place on the field; the order that
// its template has is counted from there.
struct AutoDepth {
    static constexpr int STEPS_PER_UNIT = 32;
    static constexpr int ORDERS_PER_STEP = 100;   // what stands at one place has so many of its own

    static int Calculate(int baseDepth, float z);
};

class SpriteRendererAutoDepth : public Component {
public:
    void OnCreated() override;
    void LateUpdate() override;
    void UpdateBaseDepth(int value) { baseDepth = value; }

protected:
    void Show(int order);

    int baseDepth = 0;

private:
    Ref<Renderer> renderer;
    Ref<SortingGroup> group;
};
class ParticleSystemAutoDepth : public SpriteRendererAutoDepth {};

class SkeletonAutoDepth : public SpriteRendererAutoDepth {
public:
    int setDepth = 0;
    Ref<Transform> parentTransform;   // whose depth it takes, one above it
    void LateUpdate() override;
};
