#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <array>

class Transform;

constexpr Bounds SetCenter(Bounds box, Vec3 center) { return {center, box.extents}; }
constexpr Bounds AddCenterOffset(Bounds box, Vec3 offset) { return {box.center + offset, box.extents}; }
constexpr Vec3 TopLeft(const Bounds& box) { return box.center + box.extents * Vec3(-1, 1, 0); }
constexpr Vec3 TopCenter(const Bounds& box) { return box.center + box.extents * Vec3(0, 1, 0); }
constexpr Vec3 TopRight(const Bounds& box) { return box.center + box.extents * Vec3(1, 1, 0); }
constexpr Vec3 BottomCenter(const Bounds& box) { return box.center + box.extents * Vec3(0, -1, 0); }

Bounds AddPadding(Bounds box, Vec3 padding);      // larger by that in all, half of it on each side
bool Contains2D(const Bounds& box, Vec3 point);   // x and y; the left and lower edge belong to the box
Vec3 ClampedPositionInBounds(const Bounds& box, Vec3 position);
Vec2 RandomPointWithinBounds(const Bounds& box);

// From the near lower left corner to the far upper right one: x changes last.
std::array<Vec3, 8> GetCorners(const Bounds& box, bool includePosition);

// The box of the world around one in the space of `t`.
Bounds TransformBounds(const Bounds& box, const Ref<Transform>& t);
Bounds TransformBoundsToWorld(const Bounds& box, const Ref<Transform>& t);

// A box of the world in the space of `t`. The second takes the extents axis by axis, which is cheaper.
Bounds InverseTransformBounds(const Bounds& box, const Ref<Transform>& t);
Bounds InverseTransformBoundsToLocal(const Bounds& box, const Ref<Transform>& t);
