/*
 * Tests whether a point on the x-y plane lies in a box, circle or polygon. The base class takes
 * the world point into local space and each shape decides there; the world bounds come from the
 * shape's local box. Enabled colliders are kept in a list, in the order of enabling.
 */
#include "engine/query/Collider2D.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(Collider2D, Component)
KV_RECORD(BoxCollider2D, Collider2D, size, offset, fit)
KV_RECORD(CircleCollider2D, Collider2D, radius, offset)
KV_RECORD(PolygonCollider2D, Collider2D, points)

static std::vector<Collider2D*> touchable;

std::span<Collider2D* const> Collider2D::Effective() { return touchable; }
void Collider2D::OnEnabled() { touchable.push_back(this); }
void Collider2D::OnDisabled() { std::erase(touchable, this); }

bool Collider2D::Contains(Vec2 worldPoint) const {
    const Mat4& m = transform->Matrix();
    // The determinant of the x-y part: at 0 the matrix cannot be undone for the conversion below.
    if (m[0][0] * m[1][1] == m[1][0] * m[0][1]) return false;   // no area left
    return ContainsLocal(transform->ToLocal({worldPoint, m[3].z}));
}

Bounds Collider2D::WorldBounds() const {
    const Rect box = LocalBox();
    return TransformBounds(transform->Matrix(), {{box.Center(), 0}, {box.width / 2, box.height / 2, 0}});
}

static bool IsWithin(const Rect& box, Vec2 p) {   // edges included
    return p.x >= box.x && p.x <= box.Right() && p.y >= box.y && p.y <= box.Top();
}

bool BoxCollider2D::ContainsLocal(Vec2 point) const { return IsWithin(LocalBox(), point); }

bool CircleCollider2D::ContainsLocal(Vec2 point) const { return glm::distance(point, offset) <= radius; }

Rect PolygonCollider2D::LocalBox() const {
    if (points.empty()) return {};
    Vec2 min = points[0], max = points[0];
    for (const Vec2 p : points) {
        min = glm::min(min, p);
        max = glm::max(max, p);
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

bool PolygonCollider2D::ContainsLocal(Vec2 p) const {
    bool inside = false;   // changes with every edge that lies to the right of the point
    // Starting with the last point closes the outline. Without points the index wraps around, but
    // the loop never runs and the answer is false.
    for (size_t i = 0, before = points.size() - 1; i < points.size(); before = i++) {
        const Vec2 a = points[i], b = points[before];
        // The first test also rules out level edges, which would divide by 0. For a square from 0
        // to 2 and the point (1, 1), only the edge at x = 2 counts, so it is inside.
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}
