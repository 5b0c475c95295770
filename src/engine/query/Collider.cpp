/*
 * Finds the enabled colliders that a ray meets. They register themselves in a shared list; the
 * cast takes the ray into the space of each, lets the collider measure the distance there, and
 * sorts the hits. Boxes and flat meshes share one box test.
 */
#include "engine/query/Collider.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include <glm/matrix.hpp>

KV_ENUM(eFlatMesh, Quad, Plane)
KV_RECORD(Collider, Component)
KV_RECORD(BoxCollider, Collider, center, size)
KV_RECORD(MeshCollider, Collider, mesh)

static std::vector<Collider*> solids;

void Collider::OnEnabled() { solids.push_back(this); }
void Collider::OnDisabled() { std::erase(solids, this); }

// Narrows the stretch of the ray that lies between both faces on every axis. From z -5 along +z at
// a unit box around 0, it enters at 4.5 and leaves at 5.5, so the result is 4.5.
static float HitBox(const Ray& ray, Vec3 min, Vec3 max) {
    float enter = -INFINITY, leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        const float from = ray.origin[axis], step = ray.direction[axis];
        // Parallel to these faces: dividing is impossible, and the ray is between them everywhere
        // or nowhere.
        if (step == 0) {
            if (from < min[axis] || from > max[axis]) return -1;
            continue;
        }
        const float a = (min[axis] - from) / step, b = (max[axis] - from) / step;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // A negative `leave` means that the box lies behind the origin. A ray starting inside gets 0.
    if (enter > leave || leave < 0) return -1;
    return std::max(enter, 0.0f);
}

float BoxCollider::HitLocal(const Ray& ray) const {
    return HitBox(ray, center - size * 0.5f, center + size * 0.5f);
}

float MeshCollider::HitLocal(const Ray& ray) const {
    const Vec3 half = mesh == eFlatMesh::Quad ? Vec3(0.5f, 0.5f, 0) : Vec3(5, 0, 5);
    return HitBox(ray, -half, half);
}

void CastRay(const Ray& ray, uint32_t layerMask, float length, std::vector<RayHit>& hits) {
    hits.clear();
    for (const Collider* collider : solids) {
        if (!(layerMask >> collider->object->layer & 1)) continue;
        const Mat4& matrix = collider->transform->Matrix();
        // A collider scaled to nothing has no inverse.
        if (glm::determinant(matrix) == 0) continue;
        const Mat4 inverse = glm::inverse(matrix);
        const Ray local{Vec3(inverse * Vec4(ray.origin, 1)), Vec3(inverse * Vec4(ray.direction, 0))};
        // The same in both spaces: the direction is scaled along.
        const float distance = collider->HitLocal(local);
        if (distance >= 0 && distance <= length)
            hits.push_back({ray.At(distance), distance, collider->object});
    }
    std::sort(hits.begin(), hits.end(),
              [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
}
