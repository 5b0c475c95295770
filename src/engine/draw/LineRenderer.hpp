#pragma once
#include "engine/draw/Renderer.hpp"

// A band through points of the world, facing the camera.
class LineRenderer : public Renderer {
public:
    std::vector<Vec3> positions;
    float width = 0.1f;   // world units
    Color color;

    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;
};
