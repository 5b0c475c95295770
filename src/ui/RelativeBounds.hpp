#pragma once
#include "engine/scene/Transform.hpp"

// Keeps an object at the same distance from the middle of a box, wherever the box is put.
struct RelativeBounds {
    RelativeBounds(const Ref<Transform>& transform, const Bounds& bounds, bool useLocal)
        : bounds(bounds),
          offset(bounds.center - (useLocal ? transform->LocalPosition() : transform->Position())),
          transform(transform), useLocal(useLocal) {}

    Bounds bounds;
    Vec2 offset;
    Ref<Transform> transform;
    bool useLocal;   // the box lies in the space of the object's parent, not in the world

    void SetTransformToCenter() const {
        const Vec3 place = bounds.center - Vec3(offset, 0);
        useLocal ? transform->SetLocalPosition(place) : transform->SetPosition(place);
    }
};
