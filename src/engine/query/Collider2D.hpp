#pragma once
#include "engine/scene/Transform.hpp"

// An area on the x-y plane that touches can hit. Under a scale of 0 it is never hit.
class Collider2D : public Component {
public:
    bool Contains(Vec2 worldPoint) const;
    Bounds WorldBounds() const;
    virtual Rect LocalBox() const = 0;

    static std::span<Collider2D* const> Effective();   // enabled, on active objects

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual bool ContainsLocal(Vec2 point) const = 0;
};

class BoxCollider2D : public Collider2D {
public:
    Vec2 size{100};
    Vec2 offset{0};
    bool fit = false;   // the widget on this object keeps size and offset at its own box

    Rect LocalBox() const override { return {offset.x - size.x / 2, offset.y - size.y / 2, size.x, size.y}; }

protected:
    bool ContainsLocal(Vec2 point) const override;
};

class CircleCollider2D : public Collider2D {
public:
    float radius = 50;
    Vec2 offset{0};

    Rect LocalBox() const override { return {offset.x - radius, offset.y - radius, radius * 2, radius * 2}; }

protected:
    bool ContainsLocal(Vec2 point) const override;
};

class PolygonCollider2D : public Collider2D {
public:
    std::vector<Vec2> points;

    Rect LocalBox() const override;

protected:
    bool ContainsLocal(Vec2 point) const override;
};
