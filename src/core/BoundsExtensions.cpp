/*
 * Works on boxes kept as a center and half sizes. The conversions between spaces either carry the
 * corners over and enclose them, or add up the converted extents of the three axes.
 */
#include "core/BoundsExtensions.hpp"
#include "core/KivRandom.hpp"
#include "engine/scene/Transform.hpp"

// A padding of 2 raises an extent of 2 to 3, so the width goes from 4 to 6.
Bounds AddPadding(Bounds box, Vec3 padding) { return {box.center, box.extents + padding * 0.5f}; }

// Two boxes side by side do not both claim a point on their shared edge.
bool Contains2D(const Bounds& box, Vec3 p) {
    const Vec3 min = box.Min(), max = box.Max();
    return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y;
}

Vec3 ClampedPositionInBounds(const Bounds& box, Vec3 position) {
    return glm::min(glm::max(position, box.Min()), box.Max());
}

Vec2 RandomPointWithinBounds(const Bounds& box) {
    const float x = KivRandom::RangeInclusive(-box.extents.x, box.extents.x);
    return {box.center.x + x, box.center.y + KivRandom::RangeInclusive(-box.extents.y, box.extents.y)};
}

std::array<Vec3, 8> GetCorners(const Bounds& box, bool includePosition) {
    std::array<Vec3, 8> corners;
    // Bits 4, 2 and 1 of i choose the sign of x, y and z: i = 5 gives (1, -1, 1).
    for (int i = 0; i < 8; ++i)
        corners[size_t(i)] = Vec3(i & 4 ? 1 : -1, i & 2 ? 1 : -1, i & 1 ? 1 : -1) * box.extents +
                             (includePosition ? box.center : Vec3(0));
    return corners;
}

Bounds TransformBounds(const Bounds& box, const Ref<Transform>& t) {
    return TransformBounds(t->Matrix(), box);
}
Bounds TransformBoundsToWorld(const Bounds& box, const Ref<Transform>& t) { return TransformBounds(box, t); }

Bounds InverseTransformBounds(const Bounds& box, const Ref<Transform>& t) {
    Bounds result{t->ToLocal(box.center)};
    for (const Vec3 corner : GetCorners(box, true)) result.Encapsulate(t->ToLocal(corner));
    return result;
}

Bounds InverseTransformBoundsToLocal(const Bounds& box, const Ref<Transform>& t) {
    const Vec3 e = box.extents;
    // Without the absolute values, the shares of turned axes could cancel each other out.
    return {t->ToLocal(box.center), glm::abs(t->ToLocalDirection({e.x, 0, 0})) +
                                        glm::abs(t->ToLocalDirection({0, e.y, 0})) +
                                        glm::abs(t->ToLocalDirection({0, 0, e.z}))};
}
