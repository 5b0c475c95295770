#pragma once
#include "engine/scene/Transform.hpp"

// A solid in space that rays can hit.
class Collider : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;

    // Distance along the ray, both given in the collider's own space; negative when it misses.
    virtual float HitLocal(const Ray& ray) const = 0;
};

// A size of 0 on one axis makes a flat box, which is hit all the same.
class BoxCollider : public Collider {
public:
    Vec3 center{0}, size{1};
    float HitLocal(const Ray& ray) const override;
};

// The built-in meshes: a flat square, upright or lying on the ground.
enum class eFlatMesh { Quad, Plane };
class MeshCollider : public Collider {
public:
    eFlatMesh mesh = eFlatMesh::Plane;
    float HitLocal(const Ray& ray) const override;
};

struct RayHit {
    Vec3 point;
    float distance;
    Ref<SceneObject> object;
};

// Everything on the layers of the mask that the ray meets within that length, nearest first. The list is reused.
void CastRay(const Ray& ray, uint32_t layerMask, float length, std::vector<RayHit>& hits);
