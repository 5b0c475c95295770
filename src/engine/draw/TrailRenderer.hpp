#pragma once
#include "engine/core/Curve.hpp"
#include "engine/draw/Renderer.hpp"

// A band along the way that the object has come. A jump between two frames draws a line.
class TrailRenderer : public Renderer {
public:
    float lifeTime = 0.5f;   // seconds until a point of the way is forgotten; scaled time
    float startWidth = 1;    // world units at the object
    float endWidth = 0;
    Gradient colors;   // from the object to the end

    void Clear();
    Bounds WorldBounds() const override;

    void OnEnabled() override;
    static void UpdateAll();   // called by the frame loop

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;

private:
    struct Point {
        Vec3 position;
        double time;
    };
    void Step();

    std::vector<Point> points;   // oldest first
    Ptr<Texture> texture;
};
